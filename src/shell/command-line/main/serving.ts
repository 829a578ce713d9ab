/*
 * Opens the socket once the application is loaded and hands requests to the routes and command
 * calls to the runner. When another application already answers there, this one waits in the
 * background and takes over after that has ended. Closing stops both the waiting and the server,
 * and also a server that was still starting.
 */
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { cliSocketInjectionToken } from "../contracts.ts";
import { answerRequest } from "./answer-request.ts";
import { routeInjectionToken } from "./contracts.ts";
import { runCommandInjectable } from "./run-command.ts";
import { startSocketServer, waitUntilFree } from "./socket-server.ts";

/** Tells who asks that an application listens. */
export const nameRouteInjectable = getInjectable({
  id: "cli-name-route",
  injectionToken: routeInjectionToken,
  instantiate: () => ({
    method: "GET" as const,
    path: "/",
    handler: () => ({ name: "ostrel cli api" }),
  }),
});

/**
 * An injectable of its own, so that tests can replace the real server.
 */
export const startSocketServerInjectable = getInjectable({
  id: "start-socket-server",
  causesSideEffects: true,
  instantiate: () => startSocketServer,
});

export const servingOfCommandLine = getTemporalStartableStoppable({
  id: "serving-of-command-line",
  getStartAndGetStopper: (di) => async () => {
    const logError = di.inject(logErrorInjectionToken);
    const { path } = di.inject(cliSocketInjectionToken).get();
    const ending = new AbortController();
    const { signal } = ending;

    // Gives what ends the server, or undefined while another application has the place. After an
    // error it gives `noop`, which counts as an end, so the loop below doesn't try again and
    // again.
    const serve = async () => {
      try {
        // Routes are looked up anew for each request, not once at the start.
        return await di.inject(startSocketServerInjectable)(
          path,
          (request, response) =>
            void answerRequest(request, response, di.injectMany(routeInjectionToken), logError),
          di.inject(runCommandInjectable),
        );
      } catch (error) {
        logError("[CLI]: the command-line client can't reach this application", error);

        return noop;
      }
    };

    let end = await serve();

    // The user's other application may end before this one.
    di.inject(withOrphanPromiseForInjectionToken)("take-over-command-line")(async () => {
      // Another application can be quicker to take the free place. Then `serve` gives undefined
      // again and the waiting goes on.
      while (!end && !signal.aborted) {
        await waitUntilFree(path, signal);
        end = signal.aborted ? undefined : await serve();
      }

      // If closing came while `serve` was under way, the stopper found no `end` to call, so the
      // new server is ended here.
      if (signal.aborted) {
        end?.();
      }
    })();

    return () => {
      // Comes before `end`, so that a take-over still under way sees that it has to stop.
      ending.abort();
      end?.();
    };
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
