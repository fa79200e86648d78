import type { RuntimeEnvironment } from './runtime-environment-types';

/**
 * A request that is given up after a time. It gets a signal, and is left behind when that doesn't end it: the
 * desktop's request proxy carries none.
 */
export async function withinTime<Result>(
  { startTimeout, cancelTimeout }: Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>,
  limitMs: number,
  request: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const limit = new AbortController();
  const late = new Promise<never>((_, reject) => {
    limit.signal.addEventListener('abort', () => reject(limit.signal.reason), { once: true });
  });
  const reason = new DOMException(`No answer within ${limitMs} ms`, 'TimeoutError');
  const timer = startTimeout(() => limit.abort(reason), limitMs);
  try {
    return await Promise.race([request(limit.signal), late]);
  } finally {
    cancelTimeout(timer);
  }
}
