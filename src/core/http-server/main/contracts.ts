import { once } from "node:events";
import { createServer, IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { setTimeout } from "node:timers/promises";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { getLoopbackAddresses } from "#core/utilities/main/loopback-addresses.ts";
import { isFromAnotherUser } from "./foreign-users.ts";

export class HttpIncomingMessage extends IncomingMessage {}

type Options = {
  /** How long connections may stay open after the stop. What is being answered is always finished. */
  readonly closingGracePeriodMs: number;
  readonly listener: (request: HttpIncomingMessage, response: ServerResponse) => void;
};

/** How many free ports are tried, of which somebody else has the same on another address. */
const attempts = 20;

/** Makes a server that answers each request on a connection of its own. */
export const createHttpServerInjectable = getInjectable({
  id: "create-http-server",
  causesSideEffects: true,
  instantiate:
    (di) =>
    ({ closingGracePeriodMs, listener }: Options) => {
      const answers = new Set<Promise<unknown>>();
      /** One for each address. */
      let servers: readonly Server[] = [];

      const open = async (port: number, address: string, isForUserAlone: boolean) => {
        const server = createServer(
          { IncomingMessage: HttpIncomingMessage },
          async (request, response) => {
            const answer = once(response, "close").finally(() => answers.delete(answer));
            answers.add(answer);
            response.setHeader("connection", "close");

            if (isForUserAlone && (await isFromAnotherUser(request.socket))) {
              response.writeHead(403).end("This is for another user of this computer.");
            } else {
              listener(request, response);
            }
          },
        );
        await once(server.listen(port, address), "listening");
        servers = [...servers, server];

        return server.address() as AddressInfo;
      };

      const close = async () => {
        const closing = servers;
        servers = [];
        const closed = closing.map((server) => once(server.close(), "close"));
        await Promise.all(answers);
        await setTimeout(closingGracePeriodMs);

        for (const server of closing) {
          server.closeAllConnections();
        }

        await Promise.all(closed);
      };

      return {
        /**
         * Takes the port on all addresses that "localhost" stands for, and answers there to nobody but the user. With
         * port 0 it finds a free one.
         */
        listen: async (port: number, host: string): Promise<AddressInfo> => {
          const isForUserAlone = host === "localhost";
          const [first = host, ...others] = isForUserAlone ? getLoopbackAddresses() : [host];

          for (let attempt = 1; ; attempt += 1) {
            const taken = await open(port, first, isForUserAlone);

            try {
              for (const address of others) {
                await open(taken.port, address, isForUserAlone);
              }

              return taken;
            } catch (error) {
              await close();

              if (port || attempt === attempts) {
                throw error;
              }
            }
          }
        },

        stop: async () => {
          try {
            await close();
          } catch (error) {
            di.inject(logWarningInjectionToken)(
              `Failed to close local server: ${formatUnknownError(error)}`,
            );
          }
        },
      };
    },
});
