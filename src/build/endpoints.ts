// Where the service answers: set at build time, except in a browser, whose app talks to the server
// that it came from.
import { servedFrom } from '#/platform/device/servedFrom';
import defaults from './defaultEndpoints.json';

const served = servedFrom();

function address(setting: string | undefined, fallback: string): string {
  return (setting || fallback).replace(/\/+$/, '');
}

export const API_URL: string = served
  ? `${served}/api`
  : address(process.env.EXPO_PUBLIC_API_URL, defaults.api);
export const SITE_URL: string = served ?? address(process.env.EXPO_PUBLIC_SITE_URL, defaults.site);
export const SIGNALING_URL: string =
  served ?? address(process.env.EXPO_PUBLIC_SIGNALING_URL, defaults.signaling);

/** A fixed token for signalling servers that ask for one; empty means none. */
export const SIGNALING_JWT: string = process.env.EXPO_PUBLIC_SIGNALING_JWT ?? '';

export const STUN_PRIMARY_URL: string =
  process.env.EXPO_PUBLIC_STUN_PRIMARY_URL || defaults.stunPrimary;
export const STUN_SECONDARY_URL: string =
  process.env.EXPO_PUBLIC_STUN_SECONDARY_URL || defaults.stunSecondary;

export const SUPPORT_EMAIL: string = process.env.EXPO_PUBLIC_SUPPORT_EMAIL || defaults.supportEmail;
