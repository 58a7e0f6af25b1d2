// A name or a path that somebody else chose, as it may show or be kept here.

/** They draw nothing and turn round what stands beside them: "bill\u202Efdp.apk" shows as "billkpa.pdf". */
const DIRECTION_MARKS = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

export function plainName(name: string): string {
  return name.replace(DIRECTION_MARKS, '');
}
