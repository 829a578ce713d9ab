import type { Runnable } from "#core/application/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { instancePurgeCallbackToken } from "#core/container/extension-tokens.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { type AnyToken, getInjectionToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import { type WindowKind, windowOnlyTagsFor } from "#core/container/window-only.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { getMessageOfError } from "#core/utilities/errors/errors.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isFunction } from "#core/utilities/values/guards.ts";

/** The same moment as the application's own of this name, for extensions. Instants run then. */
export const anytimeAfterApplicationIsLoadedInjectionToken = getInjectionToken<Runnable>({
  id: "anytime-after-application-is-loaded-for-extensions",
});

/**
 * Work that a process does as soon as the application has loaded and the feature is there. What it gives
 * ends it when the feature leaves. Users are told when it fails in a window:
 *
 *     export const followNewsInjectableBunch = getInstantInjectableBunch({
 *       id: "follow-news",
 *       windows: ["application"],
 *       run: {
 *         consumptions: [newsInjectionToken],
 *         instantiate: (di) => () => {
 *           const news = di.inject(newsInjectionToken)();
 *
 *           return () => news.subscribe(show);
 *         },
 *       },
 *     });
 */
export const getInstantInjectableBunch = <
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  windows,
  run,
}: {
  readonly id: string;
  /** The kinds of windows that it runs in: all unless given. */
  readonly windows?: readonly WindowKind[];
  readonly run: Instantiable<() => () => unknown, Consumptions>;
}) => {
  const runInjectable = getInjectableForInstantiable(`${id}-run`, run);
  const leaveByInstance = new WeakMap<Runnable, () => Promise<void>>();

  const instant = getInjectable2({
    id,
    tags: windowOnlyTagsFor(windows),
    consumptions: [showErrorNotificationInjectionToken],
    injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
    instantiate: (di) => () => {
      let hasLeft = false;
      let dispose: () => unknown = noop;

      const start = async () => {
        const outcome = await di.inject(runInjectable)()();

        if (!isFunction(outcome)) {
          return;
        }

        if (hasLeft) {
          await outcome();
        } else {
          dispose = outcome;
        }
      };

      const leave = async () => {
        hasLeft = true;
        await dispose();
      };

      const tellFailure = (error: unknown) => {
        const showErrorNotification = di.injectMaybe(showErrorNotificationInjectionToken)();

        if (!showErrorNotification) {
          throw error;
        }

        const scopes = di.scopeIds.length > 0 ? ` registered by "${di.scopeIds.join(":")}"` : "";
        const reason = getMessageOfError(error);
        showErrorNotification(`Instant "${id}"${scopes} failed: ${reason}`);
      };

      const instance = { run: () => start().catch(tellFailure) };
      leaveByInstance.set(instance, () => leave().catch(tellFailure));

      return instance;
    },
  });

  const leaving = getInjectable({
    id: `${id}-leaving`,
    injectionToken: instancePurgeCallbackToken.for(instant),
    instantiate:
      () =>
      ({ instance }) =>
        leaveByInstance.get(instance)?.(),
  });

  // The instant may run as soon as it is registered, so what it runs comes first.
  return getInjectableBunch({
    _private: getInjectableBunch({ run: runInjectable }),
    instant,
    leaving,
  });
};
