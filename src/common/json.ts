// Reads outside data at the border: each reader gives a value of its type, or nothing.
export type JsonObject = Record<string, unknown>;

export function asObject(value: unknown): JsonObject | undefined {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as JsonObject)
    : undefined;
}

export function asList(value: unknown): unknown[] | undefined {
  return Array.isArray(value) ? value : undefined;
}

export function asText(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}

/** The text of an ID, which some services keep as a number. */
export function asId(value: unknown): string | undefined {
  return typeof value === 'number' ? asNumber(value)?.toString() : asText(value);
}

export function asNumber(value: unknown): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
}

export function asBoolean(value: unknown): boolean | undefined {
  return typeof value === 'boolean' ? value : undefined;
}

export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The records of a list that have an ID, each once; `read` is given their members and that ID. */
export function asRecords<Item>(
  value: unknown,
  read: (members: JsonObject, id: string) => Item,
): Item[] | undefined {
  const entries = asList(value)?.flatMap((entry): [string, Item][] => {
    const members = asObject(entry) ?? {};
    const id = asId(members.id);
    return id ? [[id, read(members, id)]] : [];
  });
  return entries && [...new Map(entries).values()];
}
