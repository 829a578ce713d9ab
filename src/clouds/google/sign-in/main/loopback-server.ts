/*
 * Runs a small HTTP server on localhost that catches the redirect at the end of a Google sign-in.
 * Its listener sorts requests into three: a callback with a code and a state, a refusal that
 * carries the expected state, and everything else, which gets a 404. The first two are reported
 * through the functions the caller passed in, and the user sees a matching page. The server runs
 * until the caller calls stop.
 */
import { escape as escapeHtml } from "es-toolkit";
import { gkeOauthConsentDeniedMessagePrefix } from "#clouds/google/errors/contracts.ts";
import { closeLink, createBrowserPage } from "#core/browser-pages/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { createHttpServerInjectable } from "#core/http-server/main/contracts.ts";
import { logInfoInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";

const callbackPath = "/gke/callback";

const successPage = createBrowserPage(
  "success",
  `<h1>You are signed in to Google</h1>
<p>Go back to Ostrel. You can ${closeLink} this window.</p>`,
);

/**
 * The description comes from the query string of a request, so it is escaped before it goes into
 * the HTML.
 */
const createDeniedPage = (description: string) =>
  createBrowserPage(
    "failure",
    `<h1>You are not signed in</h1>
<p>${escapeHtml(description)}</p>
<p>Go back to Ostrel to try again. You can ${closeLink} this window.</p>`,
  );

export type LoopbackServer = {
  readonly redirectUrl: string;
  /** Whether anybody has asked it for anything. */
  readonly requestSeen: () => boolean;
  readonly stop: () => Promise<void>;
};

export type Callback = { readonly code: string; readonly state: string };

/** Waits on this computer for the browser to come back from Google. */
export const startGkeOauthLoopbackServerInjectable = make(
  "start-gke-oauth-loopback-server",
  (di) => {
    const logInfo = di.inject(logInfoInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    return async (
      onCallback: (callback: Callback) => void,
      onError: (error: Error) => void,
      expectedState: string,
    ): Promise<LoopbackServer> => {
      // Set by every request, even one answered with 404, such as a browser asking for an icon.
      let isRequestSeen = false;
      const server = di.inject(createHttpServerInjectable)({
        closingGracePeriodMs: 0,
        listener: (request, response) => {
          isRequestSeen = true;
          // A request line usually holds only a path, which can't be parsed without a base. If
          // parsing still fails, the address is null, the optional chaining leaves all parameters
          // undefined, and the request ends as a 404.
          const address = URL.parse(request.url ?? "", "http://localhost");
          const parameters = address?.searchParams;
          const code = parameters?.get("code");
          const state = parameters?.get("state");
          const error = parameters?.get("error");
          const isCallback = address?.pathname === callbackPath;
          const show = (page: string) =>
            response.writeHead(200, { "content-type": "text/html; charset=utf-8" }).end(page);

          // The state isn't compared here: the caller gets it with the code and decides.
          if (isCallback && code && state) {
            logInfo("GKE OAuth callback received");
            onCallback({ code, state });
            show(successPage);
          } else if (isCallback && error && state === expectedState) {
            // An empty description falls back to the code as well: error=access_denied with no
            // error_description gives "access_denied".
            const description = parameters?.get("error_description") || error;
            logWarning(`GKE OAuth consent denied: ${description}`);
            onError(new Error(`${gkeOauthConsentDeniedMessagePrefix}: ${description}`));
            show(createDeniedPage(description));
          } else {
            logInfo("GKE OAuth server received unknown request");
            response.writeHead(404).end();
          }
        },
      });
      // Port 0 lets the system pick a free port, so the origin can be put together only after
      // listen has answered.
      const { port } = await server.listen(0, "localhost");
      const origin = `http://localhost:${port}`;
      logInfo(`GKE OAuth loopback server listening on ${origin}`);

      return {
        redirectUrl: `${origin}${callbackPath}`,
        requestSeen: () => isRequestSeen,
        stop: () => {
          logInfo(`Stopping GKE OAuth loopback server on ${origin}`);

          return server.stop();
        },
      };
    };
  },
);
