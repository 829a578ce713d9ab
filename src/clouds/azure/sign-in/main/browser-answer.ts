/*
 * Makes the Azure library wait for the browser on a local server of this program instead of its
 * own. The guard patches the library's interactive method; a sign-in that brings no loopback
 * client then gets a fresh server, whose promise settles with the first code or error that
 * arrives.
 */
import type { ILoopbackClient, InteractiveRequest } from "@azure/msal-node";
import { make } from "#core/container/injectable.ts";
import { createHttpServerInjectable } from "#core/http-server/main/contracts.ts";

type Answer = Awaited<ReturnType<ILoopbackClient["listenForAuthCode"]>>;

/** Waits on this computer for the browser to come back from Azure, and answers nobody but the user. */
export const openAzureCallbackServerInjectable = make("open-azure-callback-server", (di) => {
  const createServer = di.inject(createHttpServerInjectable);

  return async ({
    successTemplate,
    errorTemplate,
  }: Pick<InteractiveRequest, "successTemplate" | "errorTemplate">): Promise<ILoopbackClient> => {
    const answered = Promise.withResolvers<Answer>();
    const server = createServer({
      closingGracePeriodMs: 0,
      listener: (request, response) => {
        const parameters = URL.parse(request.url ?? "", "http://localhost")?.searchParams;
        // A request for /?code=abc gives { code: "abc" } and settles the wait. One for
        // /favicon.ico gives an empty object and gets a 404, while the wait goes on.
        const answer: Answer = Object.fromEntries(parameters ?? []);

        if (answer.code || answer.error) {
          response
            .writeHead(200, { "content-type": "text/html; charset=utf-8" })
            .end(answer.code ? successTemplate : errorTemplate);
          answered.resolve(answer);
        } else {
          response.writeHead(404).end();
        }
      },
    });
    // Has to finish before the redirect address can be built: port 0 lets the system pick a free
    // port, known only now.
    const { port } = await server.listen(0, "localhost");

    return {
      getRedirectUri: () => `http://localhost:${port}`,
      listenForAuthCode: () => answered.promise,
      closeServer: () => void server.stop(),
    };
  };
});

/** Has the library wait there: its own server answers whoever comes first. */
export const guardAzureSignInsInjectable = make("guard-azure-sign-ins", (di) => async () => {
  const { PublicClientApplication } = await import("@azure/msal-node");
  const { acquireTokenInteractive } = PublicClientApplication.prototype;

  // A plain function, not an arrow, since `this` must be the application that the method is called
  // on.
  PublicClientApplication.prototype.acquireTokenInteractive = async function (request) {
    const loopbackClient =
      request.loopbackClient ?? (await di.inject(openAzureCallbackServerInjectable)(request));

    return acquireTokenInteractive.call(this, { ...request, loopbackClient });
  };
});
