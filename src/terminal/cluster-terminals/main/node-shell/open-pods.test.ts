import { runInAction } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { podApiInjectionToken } from "#kube/kinds/pod/pod.ts";
import { substitute } from "#testing/overrides.ts";
import { shellSessionsMainFeature } from "../feature.ts";
import {
  nodeShellPodsOfClusterInjectable,
  openNodeShellPodsInjectable,
  removeLeftNodeShellPodsInjectable,
} from "./open-pods.ts";

it("removes the pods that earlier node shells have left, and none that is in use", async () => {
  const di = createContainer("main");
  registerFeature(di, shellSessionsMainFeature);
  runAllTestUtilityRunnables(di);
  const deleted: unknown[] = [];
  substitute(di, podApiInjectionToken, {
    delete: async (pod: unknown) => void deleted.push(pod),
  } as never);
  const names = await di.inject(nodeShellPodsOfClusterInjectable, "prod").promise();
  runInAction(() => ["left", "used"].forEach((name) => void names.add(name)));
  di.inject(openNodeShellPodsInjectable).set("used", { clusterId: "prod", remove: async () => {} });

  const remove = await di.inject(removeLeftNodeShellPodsInjectable);
  await remove("prod");

  expect(deleted).toEqual([{ name: "left", namespace: "kube-system" }]);
  expect([...names]).toEqual(["used"]);
});
