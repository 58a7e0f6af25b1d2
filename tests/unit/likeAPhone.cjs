// Unit tests run in Node, which has more than Android's engine. What a phone lacks is taken away
// here, so that code which leans on it fails in a test rather than on a phone.
for (const name of [
  'PluralRules',
  'Segmenter',
  'Locale',
  'DisplayNames',
  'ListFormat',
  'RelativeTimeFormat',
]) {
  delete Intl[name];
}
delete Object.groupBy;
delete Map.groupBy;
delete Array.prototype.toSorted;
delete Object.getPrototypeOf(Uint8Array).prototype.toSorted;
delete Array.fromAsync;
delete ArrayBuffer.prototype.transfer;
delete RegExp.escape;
delete globalThis.WebAssembly;
for (const name of [
  'union',
  'intersection',
  'difference',
  'symmetricDifference',
  'isSubsetOf',
  'isSupersetOf',
  'isDisjointFrom',
]) {
  delete Set.prototype[name];
}
delete globalThis.structuredClone;
Object.defineProperty(globalThis, 'crypto', { value: undefined, configurable: true });
