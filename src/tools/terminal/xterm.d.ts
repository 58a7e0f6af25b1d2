// The package's `module` field names a file that it doesn't ship, so its bundle is imported by path.
declare module '@xterm/headless/lib-headless/xterm-headless.js' {
  export const Terminal: typeof import('@xterm/headless').Terminal;
}
