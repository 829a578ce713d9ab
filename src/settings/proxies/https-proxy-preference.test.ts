import { runInAction } from "mobx";
import { expect, it } from "vitest";
import { getInjectable } from "#core/container/injectable.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import {
  httpsProxyUserPreferenceInjectionToken,
  httpsProxyUserPreferenceMigrationInjectionToken,
  httpsProxyUserPreferenceStateInjectionToken,
  setHttpsProxyUserPreferenceInjectionToken,
} from "./contracts.ts";
import { httpsProxyUserPreferencesFeature } from "./feature.ts";

it("gives readers the proxy once that of older versions is taken over, and then follows it", async () => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [httpsProxyUserPreferencesFeature] });
  di.register(
    getInjectable({
      id: "take-over",
      injectionToken: httpsProxyUserPreferenceMigrationInjectionToken,
      instantiate: (migrationDi) => ({
        orderNumber: 1,
        migrate: async () => {
          const state = await migrationDi.inject(httpsProxyUserPreferenceStateInjectionToken);
          runInAction(() => state.set("http://old"));
        },
      }),
    }),
  );

  const proxy = await di.inject(httpsProxyUserPreferenceInjectionToken);
  expect(proxy.get()).toBe("http://old");

  (await di.inject(setHttpsProxyUserPreferenceInjectionToken))("http://new");
  expect(proxy.get()).toBe("http://new");
});
