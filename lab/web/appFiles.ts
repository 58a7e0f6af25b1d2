// Serves the built app. Every path without a file ending is the app itself, which has one page.
import { readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import path from 'node:path';
import { page } from './page.ts';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

// A name that holds a digest of its content never changes what it names.
const NAMED_BY_CONTENT = /[.-][0-9a-f]{32}\./;

// Tells the app that it may keep its values in page storage.
const LAB_MARK = '<script>window.tresolva={...(window.tresolva??{}),lab:true}</script>';

const NOT_BUILT = page(
  'Not built yet',
  '<p>This edition is not built yet. The page opens by itself as soon as it is.</p>',
);

export async function sendAppFile(
  response: ServerResponse,
  folder: string,
  urlPath: string,
): Promise<void> {
  const ending = path.extname(urlPath);
  const name = ending === '' ? '/index.html' : path.posix.normalize(decodeURIComponent(urlPath));
  const content = await readFile(path.join(folder, name)).catch(() => null);
  const isPage = name === '/index.html';
  if (content === null && isPage) {
    response.writeHead(503, { 'Content-Type': TYPES['.html'], Refresh: '2' }).end(NOT_BUILT);
    return;
  }
  if (content === null) {
    response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('Not found');
    return;
  }
  response.writeHead(200, {
    'Content-Type': TYPES[path.extname(name)] ?? 'application/octet-stream',
    'Cache-Control': NAMED_BY_CONTENT.test(name)
      ? 'public, max-age=31536000, immutable'
      : 'no-cache',
  });
  response.end(isPage ? content.toString().replace('<head>', `<head>${LAB_MARK}`) : content);
}
