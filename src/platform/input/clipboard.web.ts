// The browser's clipboard, asked directly: the library reports a refused copy as done.
export async function copyText(text: string, _isSecret = false): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}
