import { once } from "node:events";
import { createServer, IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { setTimeout } from "node:timers/promises";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";

export class HttpIncomingMessage extends IncomingMessage {}

type Options = {
  /** How long connections may stay open after the stop. What is being answered is always finished. */
  readonly closingGracePeriodMs: number;
  readonly listener: (request: HttpIncomingMessage, response: ServerResponse) => void;
};

/** Makes a server that answers each request on a connection of its own. */
export const createHttpServerInjectable = getInjectable({
  id: "create-http-server",
  causesSideEffects: true,
  instantiate:
    (di) =>
    ({ closingGracePeriodMs, listener }: Options) => {
      const answers = new Set<Promise<unknown>>();
      const server = createServer({ IncomingMessage: HttpIncomingMessage }, (request, response) => {
        const answer = once(response, "close").finally(() => answers.delete(answer));
        answers.add(answer);
        response.setHeader("connection", "close");
        listener(request, response);
      });

      return {
        listen: async (port: number, host: string) => {
          await once(server.listen(port, host), "listening");

          return server.address() as AddressInfo;
        },

        stop: async () => {
          try {
            const closed = once(server, "close");
            server.close();
            await Promise.all(answers);
            await setTimeout(closingGracePeriodMs);
            server.closeAllConnections();
            await closed;
          } catch (error) {
            di.inject(logWarningInjectionToken)(
              `Failed to close local server: ${formatUnknownError(error)}`,
            );
          }
        },
      };
    },
});
