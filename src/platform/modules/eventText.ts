import { asObject, asText } from '#/common/json';

/** Hears an event whose payload is a text, also from a module that can only send it in an object. */
export function eventText(listener: (text: string) => void): (payload: unknown) => void {
  return (payload) => {
    const [text] = [payload, ...Object.values(asObject(payload) ?? {})].flatMap(
      (value) => asText(value) ?? [],
    );
    if (text !== undefined) listener(text);
  };
}
