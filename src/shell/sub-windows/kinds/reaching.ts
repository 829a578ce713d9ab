/*
 * Builds the services that focus, close, rename and check a window of a kind, given only its id.
 * Each first asks `findWindow` which window stands for the id at present, then hands that window
 * to the general service for the task. The id and the window found can differ, as with places,
 * where the application's own window stands for the id. The four async services read the finding
 * once per call, while the reactive one keeps following it.
 */
import { computed, type IComputedValue } from "mobx";
import type { Injectable2 } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { isPromise } from "#core/utilities/promises/promises.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import {
  dismissSubWindowInjectionToken,
  hasSubWindowInjectionToken,
  hasSubWindowReactiveInjectionToken,
  nameSubWindowInjectionToken,
  raiseSubWindowInjectionToken,
  type SubWindow,
} from "../contracts.ts";
import {
  closeSubWindowInjectionToken,
  focusSubWindowInjectionToken,
  isSubWindowOpenInjectionToken,
  isSubWindowOpenReactiveInjectionToken,
  renameSubWindowInjectionToken,
} from "./contracts.ts";

/** Gives the window that stands for an id of a kind, as long as one does. */
type FindWindow = (id: string) => MaybePromise<IComputedValue<SubWindow | undefined>>;

/** The services by which the windows of a kind are reached by their ids. */
export const getReachingInjectableBunch = (kind: string, findWindow: Injectable2<FindWindow>) =>
  getInjectableBunch({
    focusSubWindow: getInjectable2({
      id: `focus-sub-window-${kind}`,
      // The token is narrowed by kind and by scope, so the same service can be registered for many
      // kinds side by side.
      injectionToken: ({ scopeIds }) => focusSubWindowInjectionToken.for(kind).for(scopeIds),
      consumptions: [raiseSubWindowInjectionToken],
      instantiate: (di) => () => async (id) => {
        // The await settles the lookup, which may or may not be a promise, and `get()` then reads
        // the window as it is at this moment. A later change of window doesn't affect this call.
        const window = (await di.inject(findWindow)(id)).get();

        // An id that no window stands for is no error: the call resolves without having raised
        // anything.
        if (window) {
          await di.inject(raiseSubWindowInjectionToken)()(window);
        }
      },
    }),

    closeSubWindow: getInjectable2({
      id: `close-sub-window-${kind}`,
      injectionToken: ({ scopeIds }) => closeSubWindowInjectionToken.for(kind).for(scopeIds),
      consumptions: [dismissSubWindowInjectionToken],
      instantiate: (di) => () => async (id) => {
        const window = (await di.inject(findWindow)(id)).get();

        // Closing what is already gone does nothing, so callers needn't check first.
        if (window) {
          await di.inject(dismissSubWindowInjectionToken)()(window);
        }
      },
    }),

    renameSubWindow: getInjectable2({
      id: `rename-sub-window-${kind}`,
      injectionToken: ({ scopeIds }) => renameSubWindowInjectionToken.for(kind).for(scopeIds),
      consumptions: [nameSubWindowInjectionToken],
      instantiate: (di) => () => async (id, name) => {
        const window = (await di.inject(findWindow)(id)).get();

        // A name given while no window stands for the id is dropped, not kept for a window that
        // opens later.
        if (window) {
          await di.inject(nameSubWindowInjectionToken)()(window, name);
        }
      },
    }),

    isSubWindowOpen: getInjectable2({
      id: `is-sub-window-open-${kind}`,
      injectionToken: ({ scopeIds }) => isSubWindowOpenInjectionToken.for(kind).for(scopeIds),
      consumptions: [hasSubWindowInjectionToken],
      instantiate: (di) => () => async (id) => {
        const window = (await di.inject(findWindow)(id)).get();

        // Finding a window isn't enough: it may be known and yet not be open, so the general check
        // decides.
        return window ? di.inject(hasSubWindowInjectionToken)()(window) : false;
      },
    }),

    isSubWindowOpenReactive: getInjectable2({
      id: `is-sub-window-open-reactive-${kind}`,
      injectionToken: ({ scopeIds }) =>
        isSubWindowOpenReactiveInjectionToken.for(kind).for(scopeIds),
      consumptions: [hasSubWindowReactiveInjectionToken],
      instantiate: (di) => {
        const getIsOpen = di.inject(hasSubWindowReactiveInjectionToken);

        return (id) => {
          // The lookup starts once for each call with an id, outside the computed, so that
          // recomputing doesn't start it again.
          const found = di.inject(findWindow)(id);

          return computed(() => {
            // The lookup may give its observable at once or as a promise. While a promise is
            // pending there is no observable to read, and the optional call then leaves the window
            // undefined.
            const window = (isPromise(found) ? asReactive(found).get() : found)?.get();

            // Both the finding and the openness are read inside the computed, so it changes when
            // another window comes to stand for the id as well as when the window opens or closes.
            // Without a window it is false and `getIsOpen` isn't asked.
            return window !== undefined && getIsOpen(window).get();
          });
        };
      },
    }),
  });
