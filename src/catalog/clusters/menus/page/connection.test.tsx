import { expect, it } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import {
  connectClusterInjectionToken,
  getReasonOfFailedConnectionInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { substitute } from "#testing/overrides.ts";
import { connectChosenClusterInjectable } from "./connection.ts";
import { clusterMenusFeature } from "./feature.ts";

it.each([
  ["why a cluster can't be reached", new Error("connection-error"), ["refused by 10.0.0.1"]],
  ["nothing of a connection that he has ended himself", createAbortError(), []],
])("tells the user %s", async (_, error, reasons) => {
  const told: unknown[] = [];
  const { di, startApplication } = getApplicationFakeForBusinessFeature({
    feature: getFeature({
      id: "menus",
      register: () => {},
      dependencies: [clusterMenusFeature, entityAggregatorRendererFeature],
    }),
  });
  di.override2(connectClusterInjectionToken, () => () => Promise.reject(error));
  substitute(di, getReasonOfFailedConnectionInjectionToken, async () => "refused by 10.0.0.1");
  di.register(
    getInjectable({
      id: "tell",
      injectionToken: showErrorNotificationInjectionToken,
      instantiate: () => (message) => {
        told.push(message);

        return () => {};
      },
    }),
  );
  await startApplication();

  await di.inject(connectChosenClusterInjectable)("prod");

  expect(told).toEqual(reasons.map((reason) => expect.stringContaining(reason)));
});
