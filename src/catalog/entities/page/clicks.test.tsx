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

it("opens what the user clicked before the feature was there that opens it", () => {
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
  runInAction(() =>
    di.register(
      getInjectable({
        id: "open-root",
        injectionToken: onEntityClickRegistrationInjectionToken,
        instantiate: () => ({ ...rootEntity, onClick }),
      }),
    ),
  );
  expect(onClick).toHaveBeenCalledOnce();

  runInAction(() => isLoading.set(false));
  expect(onClick).toHaveBeenCalledOnce();
});
