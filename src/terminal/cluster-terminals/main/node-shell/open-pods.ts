import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";

const longestWait = 5_000;

/** Removes the pod of each node shell that is open. */
export const openNodeShellPodsInjectable = make(
  "open-node-shell-pods",
  () => new Set<() => Promise<void>>(),
);

/** The pods go before the application closes, since that ends the ways to their clusters. */
export const removeNodeShellPodsBeforeCloseInjectable = getInjectable({
  id: "remove-node-shell-pods-before-close",
  injectionToken: instantiationDecoratorToken.for(closeApplicationInjectionToken),
  instantiate: () => (instantiate) => (di) => {
    const close = instantiate(di);
    const openPods = di.inject(openNodeShellPodsInjectable);

    return async () => {
      await waitAtMost(longestWait, Promise.all([...openPods].map((removePod) => removePod())));
      await close();
    };
  },
});
