import type { z } from 'zod';

/** Thrown anywhere below a route, it becomes the answer {ok: false, code, error, ...details} and undoes the transaction. */
export class Refusal extends Error {
  readonly status: number;
  readonly code: string;
  readonly details: object;

  constructor(status: number, code: string, message: string, details: object = {}) {
    super(message);
    this.status = status;
    this.code = code;
    this.details = details;
  }
}

export const badRequest = (message: string) => new Refusal(400, 'BAD_REQUEST', message);
export const unauthorized = () => new Refusal(401, 'UNAUTHORIZED', 'Sign-in required.');
export const forbidden = () => new Refusal(403, 'FORBIDDEN', 'You may not do this.');
export const notFound = (code = 'NOT_FOUND') => new Refusal(404, code, 'Not found.');
export const tryAgain = () => new Refusal(503, 'TRY_AGAIN', 'The service is busy. Try again in a moment.');

/** A body, query or path as the schema reads it, or a 400 that names the first wrong field. */
export function parse<Schema extends z.ZodType>(schema: Schema, input: unknown): z.output<Schema> {
  const result = schema.safeParse(input);
  if (result.success) return result.data;
  const [issue] = result.error.issues;
  throw badRequest(`${issue.path.join('.') || 'request'}: ${issue.message}`.slice(0, 300));
}
