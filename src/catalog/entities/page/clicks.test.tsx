/*
 * Clicks an entity before any handler for it is registered, while the window still counts as
 * loading. The click has to reach a handler that comes later, unless the user has pressed the
 * pointer somewhere in the meantime.
 */
import { computed, observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { rootEntity } from "#kube/entities/contracts.ts";
import { whatSubWindowsRenderIsLoadingInjectionToken } from "#shell/window-messaging/contracts.ts";
import {
  onEntityClickInjectionToken,
  onEntityClickRegistrationInjectionToken,
} from "../contracts.ts";
import { entityActionsFeature } from "./feature.ts";

it.each([
  ["opens what the user clicked before the feature was there that opens it", 1],
  ["leaves the user alone with it who has gone on to something else", 0],
])("%s", (_what, times) => {
  const isLoading = observable.box(true);
  const onClick = vi.fn();
  const di = createContainer("test");
  registerFeature(di, entityActionsFeature);
  di.register(
    getInjectable({
      id: "features-are-loading",
      injectionToken: whatSubWindowsRenderIsLoadingInjectionToken,
      instantiate: () => computed(() => isLoading.get()),
    }),
  );

  di.inject(onEntityClickInjectionToken)(rootEntity);

  // The press comes after the click and before the registration, the only span in which it can
  // make the waiting click void.
  if (times === 0) {
    window.dispatchEvent(new PointerEvent("pointerdown"));
  }

  runInAction(() =>
    di.register(
      getInjectable({
        id: "open-root",
        injectionToken: onEntityClickRegistrationInjectionToken,
        // Spreading the entity gives the registration the same kind and version, so it matches.
        instantiate: () => ({ ...rootEntity, onClick }),
      }),
    ),
  );
  expect(onClick).toHaveBeenCalledTimes(times);

  // The end of loading would also release a waiting click. The count has to stay, since the click
  // was settled, by call or by drop, when the handler appeared.
  runInAction(() => isLoading.set(false));
  expect(onClick).toHaveBeenCalledTimes(times);
});
