/*
 * Runs the assistant functions in a container where connecting to the cluster and finding its cost
 * source are substituted. The helper takes the choice of source that a case needs, and gives back
 * a way to call a function by its kind, through the same injection token under which it is
 * registered. The test then covers the answers for a detected source and the rejections for a bad
 * window or no source.
 */
import { expect, it } from "vitest";
import { askAiFunctionInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  connectClusterInjectionToken,
  expectKnownClusterInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import type { CostProvider } from "../contracts.ts";
import type { CostSourceChoice } from "../detect-cost-source.ts";
import * as assistantFunctions from "./assistant-functions.ts";
import { findCostSourceInjectable } from "./cost-source.ts";

const provider = {
  id: "open-cost",
  displayName: "OpenCost",
  orderNumber: 1,
  figures: { kind: "measured" },
  // The length of the handle becomes the total, so a total of 4 proves that "1234" has reached the
  // provider.
  fetchAllocation: async (handle, window) =>
    result.ok({ window, currency: "USD", totalCost: handle.length, namespaces: [] }),
} as Partial<CostProvider> as CostProvider;

const start = (choice: Partial<CostSourceChoice>) => {
  const di = createContainer("window");
  registerFeature(
    di,
    getFeature({
      id: "costs",
      // A lone injectable is wrapped in an object to look like a module with one export. It is
      // registered here so that it can be substituted below.
      register: (feature) =>
        registerInjectablesFromModules(feature, [assistantFunctions, { findCostSourceInjectable }]),
    }),
  );
  substitute(di, expectKnownClusterInjectionToken, Promise.resolve());
  substitute(di, connectClusterInjectionToken, Promise.resolve());
  substitute(di, findCostSourceInjectable, async () => choice as CostSourceChoice);

  return (kind: string, input: object) =>
    di.inject(askAiFunctionInjectionToken.for(kind).for(["costs"]))(input as never, {});
};

it("tells an assistant the costs of a time, or why there are none", async () => {
  const call = start({ status: "detected", provider, handle: "1234" });

  // No window is passed, so this also pins the default of 24 hours.
  expect(await call("cost-allocation", { clusterId: "a" })).toMatchObject({
    window: "24h",
    totalCost: 4,
  });
  expect(await call("cost-briefing", { clusterId: "a", window: "7d" })).toMatchObject({
    text: expect.stringContaining("Measured by OpenCost over the last 7 days, in USD."),
  });
  // The rejection has to name the window that was not understood.
  await expect(call("cost-allocation", { clusterId: "a", window: "1y" })).rejects.toThrow("1y");
  await expect(
    start({ status: "not-detected" })("cost-allocation", { clusterId: "a" }),
  ).rejects.toThrow("no Prometheus with kube-state-metrics");
});
