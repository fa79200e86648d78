/*
 * Builds the handler for the service's pages and pictures on the web origin. It offers each
 * request to the sign-in first and then to the uploads; its boolean tells the caller whether a
 * response was sent.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { Refusal } from '../http/refusal';
import type { Services } from '../services';
import { answerSignIn } from './sign-in/answer-sign-in';
import { answerUpload } from './uploads';

/** The service's share of the web origin: the sign-in page and the uploads. */
export function createWebAnswerer(services: Services) {
  return async (request: IncomingMessage, response: ServerResponse): Promise<boolean> => {
    const [path] = (request.url ?? '').split('?');
    try {
      return (
        (await answerSignIn(services, path, request, response)) ||
        (await answerUpload(services.db, path, request, response))
      );
    } catch (error) {
      // A Refusal brings its own status and code; anything else is logged, and the client learns
      // only a bare 500.
      if (!(error instanceof Refusal)) services.log.error(error, `${request.method} ${path} failed`);
      const { status, code } = error instanceof Refusal ? error : { status: 500, code: 'INTERNAL_ERROR' };
      response.writeHead(status, { 'content-type': 'application/json', 'cache-control': 'no-store' });
      response.end(JSON.stringify({ ok: false, code }));
      return true;
    }
  };
}
