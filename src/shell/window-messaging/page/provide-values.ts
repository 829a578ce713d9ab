/*
 * Publishes values of this window to the windows that follow them. An observe envelope starts a
 * reaction that finds the provider for the channel, reads its reactive value and sends it to main
 * under the observation id. The reaction's disposer is kept in a shared map, through which an
 * unobserve envelope ends it.
 */
import { computed, reaction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { type Envelope, publishValueChannel } from "../channels.ts";
import { windowComputedChannelProviderInjectionToken } from "../contracts.ts";

/** The functions that end the providing of each value that other windows follow here, by observation id. */
export const provisionsInThisWindowInjectable = make(
  "provisions-in-this-window",
  () => new Map<string, Disposer>(),
);

export const provideToWindowInjectable = make("provide-to-window", (di) => {
  const provisions = di.inject(provisionsInThisWindowInjectable);
  const providers = di.inject(computedInjectManyInjectionToken)(
    windowComputedChannelProviderInjectionToken,
  );
  const publish = di.inject(withOrphanPromiseForInjectionToken)("publish-value")(
    di.inject(requestFromChannelInjectionToken),
  );

  return ({
    from,
    channelId,
    argument,
    observationId,
  }: Extract<Envelope, { readonly type: "observe" }>) => {
    // It may come later than the window, with an extension.
    const provider = computed(() =>
      providers.get().find(({ channel }) => channel.id === channelId),
    );
    // Computed apart from the reaction, so that a change of the value alone does not call provide
    // again.
    const provided = computed(() => provider.get()?.provide(argument as never, from));

    // The same id may be observed again; without ending the earlier reaction, both would publish.
    provisions.get(observationId)?.();
    provisions.set(
      observationId,
      reaction(
        () => {
          const reactive = provided.get();

          // The wrapper tells a provided undefined or false, which is published, from a missing
          // provider, for which nothing is sent.
          return reactive && { value: reactive.get() };
        },
        (current) => current && publish(publishValueChannel, { observationId, ...current }),
        { fireImmediately: true },
      ),
    );
  };
});
