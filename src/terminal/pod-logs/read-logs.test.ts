import { computed, observable, runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import {
  clusterIsReadyInjectionToken,
  waitForClusterToBeReadyInjectionToken,
} from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { substitute } from "#testing/overrides.ts";
import { readLogsInjectable } from "./page/read-logs.ts";

it("goes on once a lost cluster is back, also where the answer from before stays silent", async () => {
  const di = createContainer("window");
  registerFeature(di, timersFeature);
  di.register(readLogsInjectable);
  const isReady = observable.box(true);
  const texts = ["2026-03-01T10:00:00Z before\n", "2026-03-01T10:01:00Z after\n"];
  substitute(di, clusterIsReadyInjectionToken, isReady as never);
  substitute(di, waitForClusterToBeReadyInjectionToken, async () => {});
  substitute(di, fetchFromClusterInjectionToken, async (path, init) =>
    path.includes("previous")
      ? new Response("", { status: 400 })
      : new Response(
          new ReadableStream({
            start: (controller) => {
              controller.enqueue(new TextEncoder().encode(texts.shift()));
              init?.signal?.addEventListener("abort", () => controller.error(init.signal?.reason));
            },
          }),
        ),
  );
  const pod = new Pod({
    apiVersion: "v1",
    kind: "Pod",
    metadata: { name: "web", namespace: "shop", uid: "a", resourceVersion: "1", selfLink: "/web" },
    spec: { containers: [{ name: "web" }] },
    status: { phase: "Running" },
  } as never);
  const { lines, stop } = di.inject(readLogsInjectable)(
    "prod",
    computed(() => [{ pod, containerName: "web" }]),
  );
  onTestFinished(() => void stop());
  const getContents = () => lines.get().map(({ content }) => content);
  await expect.poll(getContents).toEqual(["before"]);

  runInAction(() => isReady.set(false));
  runInAction(() => isReady.set(true));
  await expect.poll(getContents, { timeout: 3_000 }).toEqual(["before", "after"]);
});
