import { make } from "#core/container/injectable.ts";
import { createHttpServerInjectable } from "#core/http-server/main/contracts.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { createFailurePage, successPage } from "./pages.ts";

type Handlers = {
  /** Given the code of a user who has signed in. Rejects when something went wrong on our side. */
  readonly onCode: (code: string) => Promise<Result<unknown>>;
  /** Told why the identity server has refused. */
  readonly onRefusal: (reason: string) => void;
};

/** Waits on this computer for the browser to come back from the identity server, with the state of this sign-in. */
export const startAuthCallbackServerInjectable = make("start-auth-callback-server", (di) => {
  const logInfo = di.inject(logInfoInjectionToken);
  const createServer = di.inject(createHttpServerInjectable);

  return async ({ onCode, onRefusal }: Handlers, expectedState: string) => {
    let outcome: ReturnType<typeof onCode> | undefined;
    const server = createServer({
      closingGracePeriodMs: 0,
      listener: async (request, response) => {
        const answer = (status: number, page?: string) =>
          response
            .writeHead(status, page ? { "content-type": "text/html; charset=utf-8" } : {})
            .end(page);
        const address = URL.parse(request.url ?? "", "http://localhost");
        const parameters = address?.searchParams;
        const code = parameters?.get("code");
        const error = parameters?.get("error");

        if (
          address?.pathname !== "/login" ||
          parameters?.get("state") !== expectedState ||
          !(code || error)
        ) {
          logInfo("AuthCallbackServer received unknown request");
          answer(404);
        } else if (code) {
          logInfo("Calling login callback with code");

          try {
            // Some browsers come twice. Whoever exchanges a code a second time loses what he got the first time.
            outcome ??= onCode(code);
            const signedIn = await outcome;
            answer(
              200,
              signedIn.isOk ? successPage : createFailurePage(formatUnknownError(signedIn.error)),
            );
          } catch {
            answer(500);
          }
        } else {
          const reason = parameters.get("error_description") || String(error);
          answer(200, createFailurePage(reason));
          onRefusal(reason);
        }
      },
    });
    const { port } = await server.listen(0, "localhost");
    const origin = `http://localhost:${port}`;
    logInfo(`AuthCallbackServer is listening on ${origin}`);

    return {
      redirectUrl: `${origin}/login`,
      stop: () => {
        logInfo(`Stopping AuthCallbackServer on ${origin}`);

        return server.stop();
      },
    };
  };
});
