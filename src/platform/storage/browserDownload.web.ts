/** Hands a file to the browser, which keeps it where it keeps all downloads. Gives its address. */
export function download(content: Blob, name: string): string {
  const uri = URL.createObjectURL(content);
  const link = document.createElement('a');
  link.href = uri;
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(uri), 60_000);
  return uri;
}
