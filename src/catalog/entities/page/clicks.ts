/*
 * Passes a click, double click or middle click on an entity to the handlers registered for its
 * kind, by their order numbers. One factory makes all three functions, which differ only in their
 * tokens. If a handler matches, it is called at once; otherwise the click waits until one is
 * registered or the window is complete, and is dropped if the user has gone on to something else.
 * Whether a kind has handlers for double clicks can be observed on its own.
 */
import { computed, when } from "mobx";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { watchWhetherUserWaits } from "#core/utilities/page/is-user-waiting.ts";
import { type Entity, type EntityKind, matchingRegistrationFor } from "#kube/entities/contracts.ts";
import { isWindowIncomplete } from "#shell/window-messaging/contracts.ts";
import {
  type EntityClickRegistration,
  hasOnEntityDoubleClickRegistrationsInjectionToken,
  onEntityClickInjectionToken,
  onEntityClickRegistrationInjectionToken,
  onEntityDoubleClickInjectionToken,
  onEntityDoubleClickRegistrationInjectionToken,
  onEntityMiddleClickInjectionToken,
  onEntityMiddleClickRegistrationInjectionToken,
} from "../contracts.ts";

/**
 * With handlers numbered 10, 20 and 30, a stop by the second keeps only the third from being
 * called.
 */
const click = (target: Entity, registrations: readonly EntityClickRegistration[]) => {
  let isStopped = false;

  for (const { onClick } of orderByOrderNumber(registrations)) {
    onClick({
      target,
      stopPropagation: () => {
        isStopped = true;
      },
    });

    // Checked right after the handler returns, and no promise is awaited, so a handler has to stop
    // the others before its first await.
    if (isStopped) {
      return;
    }
  }
};

const getClickInjectable = (
  injectionToken: InjectionToken<(entity: Entity) => void>,
  registrationInjectionToken: InjectionToken<EntityClickRegistration>,
) =>
  getInjectable({
    id: injectionToken.id,
    injectionToken,
    instantiate: (di) => {
      const getAll = di.inject(computedInjectManyInjectionToken);
      const registrations = getAll(registrationInjectionToken);

      return (entity: Entity) => {
        // A function, because it is evaluated anew: first in the condition, which MobX repeats
        // when registrations change, then for the call itself. If the window gets complete without
        // a match, the list is empty and the click does nothing.
        const find = () => registrations.get().filter(matchingRegistrationFor(entity));
        // Has to start with the click, not when the handler arrives, or what the user did in
        // between would go unnoticed.
        const isWaiting = watchWhetherUserWaits();

        // The row of an entity may be there before what opens it. By then, the user may be at something else.
        when(
          () => find().length > 0 || !isWindowIncomplete(getAll),
          () => isWaiting() && click(entity, find()),
        );
      };
    },
  });

export const onEntityClickInjectable = getClickInjectable(
  onEntityClickInjectionToken,
  onEntityClickRegistrationInjectionToken,
);

export const onEntityDoubleClickInjectable = getClickInjectable(
  onEntityDoubleClickInjectionToken,
  onEntityDoubleClickRegistrationInjectionToken,
);

export const onEntityMiddleClickInjectable = getClickInjectable(
  onEntityMiddleClickInjectionToken,
  onEntityMiddleClickRegistrationInjectionToken,
);

/**
 * Keyed by version and kind, so that all entities of one kind share a single computed value,
 * whichever object is passed in.
 */
export const hasOnEntityDoubleClickRegistrationsInjectable = getInjectable({
  id: "has-on-entity-double-click-registrations",
  injectionToken: hasOnEntityDoubleClickRegistrationsInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<EntityKind>()("apiVersion", "kind")(),
  instantiate: (di, kind: EntityKind) => {
    const registrations = di.inject(computedInjectManyInjectionToken)(
      onEntityDoubleClickRegistrationInjectionToken,
    );

    // Stays reactive: it turns true when a matching handler is registered later.
    return computed(() => registrations.get().some(matchingRegistrationFor(kind)));
  },
});
