/*
 * Accepts the web sockets of terminals and opens the right shell for each. A token is checked
 * first, then the query decides between a shell for a resource and one on this computer. Whatever
 * goes wrong while opening is logged and shown in the terminal itself before the socket is closed.
 */
import type { WebSocket } from "ws";
import { getInjectable } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { clusterSocketRouteInjectionToken } from "#kube/internal-proxy/main/contracts.ts";
import { TerminalChannels } from "#terminal/frames/contracts.ts";
import { pathOfShells } from "../channels.ts";
import { readTarget } from "../targets.ts";
import { closeAfterPauseInjectable, sendFrame } from "./close-after-pause.ts";
import { openLocalShellSessionInjectable } from "./open-local-shell.ts";
import { openResourceShellSessionInjectable } from "./open-resource-shell.ts";
import { shellRequestAuthenticatorInjectable } from "./shell-request-authenticator.ts";

export const shellRouteInjectable = getInjectable({
  id: "shell-route",
  injectionToken: clusterSocketRouteInjectionToken,
  instantiate: (di) => {
    const authenticator = di.inject(shellRequestAuthenticatorInjectable);
    const logger = di.inject(prefixedLoggerInjectable, "SHELL-ROUTE");
    const closeAfterPause = di.inject(closeAfterPauseInjectable);

    // The error goes out as ordinary shell output, in red (31) and reset (0) by escape codes. It
    // has to be sent before closeAfterPause starts to end the connection.
    const tellFailure = (websocket: WebSocket, error: unknown) => {
      const data = `\r\n\x1b[31m${formatUnknownError(error)}\x1b[0m\r\n`;
      sendFrame(websocket, { type: TerminalChannels.STDOUT, data });
      closeAfterPause(websocket);
    };

    return {
      path: pathOfShells,
      // Checking uses the token up, so calling this twice for one request would refuse the second
      // time.
      isAllowed: ({ clusterId, query }) =>
        authenticator.authenticate(clusterId, query.get("id"), query.get("shellToken")),
      open: async ({ clusterId, query, webSocket: websocket }) => {
        // The cast relies on isAllowed having run before: authenticate refuses a missing or empty
        // id.
        const tabId = query.get("id") as string;

        try {
          const resourceShellArgs = readTarget(query);
          const session = { clusterId, websocket, tabId };
          const isAskedFor = query.get("isAskedFor") === "true";

          // The await keeps rejections of either opener inside this try. Without it they would
          // miss the catch, and the user would face an empty terminal.
          await (resourceShellArgs
            ? di.inject(openResourceShellSessionInjectable)({
                ...session,
                resourceShellArgs,
                isAskedFor,
              })
            : di.inject(openLocalShellSessionInjectable)(session));
        } catch (error) {
          logger.error(`no shell could be opened for ${clusterId}:${tabId}`, error);
          tellFailure(websocket, error);
        }
      },
    };
  },
});
