/*
 * Checks that connecting on behalf of a tool waits for the user's typing after the cluster is
 * connected, and not just before. Both collaborators are fakes that share the isTyping flag.
 */
import { expect, it } from "vitest";
import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { connectForToolInjectable } from "./page/connect.ts";

it("lets a user finish his line who has begun it while the cluster was connected", async () => {
  let isTyping = false;
  const finished = Promise.withResolvers<void>();
  const di = createContainer("window");
  di.register(
    connectForToolInjectable,
    getInjectable2({
      id: "connect-slowly",
      injectionToken: connectClusterInjectionToken,
      // Typing begins during the connecting itself, so a wait that ran earlier would have found
      // nothing to wait for.
      instantiate: () => async () => {
        isTyping = true;
      },
    }),
    provide(userInputInjectionToken, () => ({
      notice: () => {},
      untilPause: async () => {
        await (isTyping && finished.promise);
        isTyping = false;
      },
    })),
  );

  // Reads the flag at the moment the tool is done. It would still be true if no pause were awaited
  // after connecting.
  const ready = di
    .inject(connectForToolInjectable)("one")
    .then(() => isTyping);
  finished.resolve();
  expect(await ready).toBe(false);
});
