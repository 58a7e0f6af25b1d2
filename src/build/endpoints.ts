// Where the service answers: set at build time, except in a browser, whose app talks to the server
// that it came from.
import { servedFrom } from '#/platform/servedFrom';

const served = servedFrom();

function address(setting: string | undefined, fallback: string): string {
  return (setting || fallback).replace(/\/+$/, '');
}

export const API_URL: string = served
  ? `${served}/api`
  : address(process.env.EXPO_PUBLIC_API_URL, 'https://api.tresolva.example');
export const SITE_URL: string =
  served ?? address(process.env.EXPO_PUBLIC_SITE_URL, 'https://tresolva.example');
export const SIGNALING_URL: string =
  served ?? address(process.env.EXPO_PUBLIC_SIGNALING_URL, 'https://signaling.tresolva.example');

/** A fixed token for signalling servers that ask for one; empty means none. */
export const SIGNALING_JWT: string = process.env.EXPO_PUBLIC_SIGNALING_JWT ?? '';

export const STUN_PRIMARY_URL: string =
  process.env.EXPO_PUBLIC_STUN_PRIMARY_URL || 'stun:stun1.tresolva.example:3478';
export const STUN_SECONDARY_URL: string =
  process.env.EXPO_PUBLIC_STUN_SECONDARY_URL || 'stun:stun2.tresolva.example:3478';
