import { join } from 'node:path';
import envPaths from 'env-paths';
import { z } from 'zod';

const LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '::1', '[::1]'];
const DESKTOP_ORIGINS = ['quorravel://app', 'https://app.quorravel.invalid'];
const LOCAL_ADMINISTRATOR_EMAIL = 'admin@quorravel.local';

export const isLoopbackHost = (host: string): boolean => LOOPBACK_HOSTS.includes(host);

export interface Settings {
  host: string;
  /** 0 lets the system choose. */
  port: number;
  webPort: number;
  /** The public address of the API; empty for localhost at the port that is listened on. */
  apiOrigin: string;
  webOrigin: string;
  allowedOrigins: string[];
  /** Only this machine can reach the service: stand-ins may serve, and any local page may call. */
  isLocal: boolean;
  /** How many proxies stand in front, whose X-Forwarded-For is believed. */
  proxyHops: number;
  /** A postgres:// address, or the path of an SQLite file. */
  database: string;
  administratorEmail: string;
  administratorSteamId: string;
  googleClientId: string;
  googleKeysUrl: string;
  steamApiKey: string;
  steamAppId: string;
  steamApiOrigin: string;
  /** Built into the page, as `stun:host:port`: rivals in different networks find each other through it. */
  stunUrl: string;
  /** Built into the page: answers the country of whoever asks. */
  countryLookupUrl: string;
  logLevel: string;
}

/** A setting that can't be used; its message is the one line to show. */
export class SettingsError extends Error {}

const port = z.coerce.number('must be a port number').int().min(0).max(65535);
const address = z.url({ protocol: /^https?$/, error: 'must be an http or https address' });
const origin = address.transform((value) => new URL(value).origin);
const list = z.string().transform((value) => value.split(',').map((entry) => entry.trim()));
const anyOrigin = z.string().regex(/^[a-z][a-z\d+.-]*:\/\/[^/\s]+$/, 'must be origins without a path');

const environmentSchema = z.object({
  QUORRAVEL_HOST: z.string().default('127.0.0.1'),
  QUORRAVEL_API_PORT: port.default(8766),
  QUORRAVEL_WEB_PORT: port.default(8767),
  QUORRAVEL_API_ORIGIN: origin.optional(),
  QUORRAVEL_WEB_ORIGIN: origin.optional(),
  QUORRAVEL_ALLOWED_ORIGINS: list.pipe(z.array(anyOrigin)).default([]),
  QUORRAVEL_PROXY_HOPS: z.coerce.number('must be a number').int().min(0).default(0),
  DATABASE_URL: z
    .string()
    .regex(/^postgres(ql)?:\/\//, 'must be a postgres:// address')
    .optional(),
  QUORRAVEL_DATABASE_FILE: z.string().optional(),
  QUORRAVEL_CAMPAIGN_EDITOR_EMAIL: z
    .string()
    .toLowerCase()
    .includes('@', 'must be an e-mail address')
    .optional(),
  QUORRAVEL_CAMPAIGN_EDITOR_STEAM_ID: z
    .string()
    .regex(/^\d{17}$/, 'must be a Steam id of 17 digits')
    .optional(),
  QUORRAVEL_GOOGLE_CLIENT_ID: z.string().optional(),
  QUORRAVEL_GOOGLE_KEYS_URL: address.default('https://www.googleapis.com/oauth2/v3/certs'),
  QUORRAVEL_STEAM_API_KEY: z.string().optional(),
  QUORRAVEL_STEAM_APP_ID: z.string().regex(/^\d+$/, 'must be a number').optional(),
  QUORRAVEL_STEAM_API_ORIGIN: origin.default('https://partner.steam-api.com'),
  QUORRAVEL_STUN_URL: z
    .string()
    .regex(/^stuns?:\S+$/, 'must look like stun:host:port')
    .default(''),
  QUORRAVEL_COUNTRY_LOOKUP_URL: address.optional(),
  QUORRAVEL_LOG_LEVEL: z.enum(['silent', 'fatal', 'error', 'warn', 'info', 'debug']).default('warn'),
});

/** Reads and checks the settings. An empty variable counts as not set. */
export function readSettings(environment: Record<string, string | undefined>): Settings {
  const given = Object.entries(environment).map(([name, value]) => [name, value?.trim() || undefined]);
  const parsed = environmentSchema.safeParse(Object.fromEntries(given));
  if (!parsed.success) {
    const [issue] = parsed.error.issues;
    throw new SettingsError(`${String(issue.path[0])}: ${issue.message}`);
  }
  const values = parsed.data;
  if (values.QUORRAVEL_STEAM_API_KEY && !values.QUORRAVEL_STEAM_APP_ID) {
    throw new SettingsError('QUORRAVEL_STEAM_APP_ID: must be set along with QUORRAVEL_STEAM_API_KEY');
  }
  if (!isLoopbackHost(values.QUORRAVEL_HOST)) {
    for (const name of ['QUORRAVEL_API_ORIGIN', 'QUORRAVEL_WEB_ORIGIN'] as const) {
      if (!values[name]) throw new SettingsError(`${name}: must be set when other machines can connect`);
    }
  }

  const apiOrigin = values.QUORRAVEL_API_ORIGIN ?? '';
  const webOrigin = values.QUORRAVEL_WEB_ORIGIN ?? `http://localhost:${values.QUORRAVEL_WEB_PORT}`;
  // A service on loopback behind a public proxy is public all the same.
  const publicHosts = [apiOrigin, webOrigin].filter(Boolean).map((value) => new URL(value).hostname);
  const isLocal = [values.QUORRAVEL_HOST, ...publicHosts].every(isLoopbackHost);
  const signsInLocally = isLocal && !values.QUORRAVEL_GOOGLE_CLIENT_ID;
  return {
    host: values.QUORRAVEL_HOST,
    port: values.QUORRAVEL_API_PORT,
    webPort: values.QUORRAVEL_WEB_PORT,
    apiOrigin,
    webOrigin,
    allowedOrigins: [webOrigin, ...DESKTOP_ORIGINS, ...values.QUORRAVEL_ALLOWED_ORIGINS],
    isLocal,
    proxyHops: values.QUORRAVEL_PROXY_HOPS,
    database:
      values.DATABASE_URL ??
      values.QUORRAVEL_DATABASE_FILE ??
      join(envPaths('quorravel', { suffix: '' }).data, 'service.sqlite'),
    administratorEmail:
      values.QUORRAVEL_CAMPAIGN_EDITOR_EMAIL ?? (signsInLocally ? LOCAL_ADMINISTRATOR_EMAIL : ''),
    administratorSteamId: values.QUORRAVEL_CAMPAIGN_EDITOR_STEAM_ID ?? '',
    googleClientId: values.QUORRAVEL_GOOGLE_CLIENT_ID ?? '',
    googleKeysUrl: values.QUORRAVEL_GOOGLE_KEYS_URL,
    steamApiKey: values.QUORRAVEL_STEAM_API_KEY ?? '',
    steamAppId: values.QUORRAVEL_STEAM_APP_ID ?? '',
    steamApiOrigin: values.QUORRAVEL_STEAM_API_ORIGIN,
    stunUrl: values.QUORRAVEL_STUN_URL,
    countryLookupUrl: values.QUORRAVEL_COUNTRY_LOOKUP_URL ?? '',
    logLevel: values.QUORRAVEL_LOG_LEVEL,
  };
}
