/*
 * Runs the log reader against a replaced fetch whose answers stay open until they are aborted.
 * Each followed answer takes the next text from one list, so the lines that arrive tell which
 * request they came from. The set of open texts shows at the end how many answers are still being
 * followed.
 */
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

it("follows one answer at a time, also of a lost cluster that is back, and of a pod that takes a name over", async () => {
  const di = createContainer("window");
  registerFeature(di, timersFeature);
  di.register(readLogsInjectable);
  const isReady = observable.box(true);
  const texts = ["10:00:00Z before\n", "10:01:00Z after\n", "10:02:00Z of another\n"];
  // `undefined` is allowed because a request beyond the three texts would add it, and so show up
  // in the final count.
  const open = new Set<string | undefined>();
  substitute(di, clusterIsReadyInjectionToken, isReady as never);
  substitute(di, waitForClusterToBeReadyInjectionToken, async () => {});
  // Requests for previous logs fail at once and take no text from the list, which keeps the order
  // of the texts predictable.
  substitute(di, fetchFromClusterInjectionToken, async (path, init) =>
    path.includes("previous")
      ? new Response("", { status: 400 })
      : new Response(
          new ReadableStream({
            start: (controller) => {
              const text = texts.shift();
              open.add(text);
              controller.enqueue(new TextEncoder().encode(`2026-03-01T${text}`));
              // An abort ends the stream with an error, as it does with a real fetch, and takes
              // its text out of the open ones.
              init?.signal?.addEventListener("abort", () => {
                open.delete(text);
                controller.error(init.signal?.reason);
              });
            },
          }),
        ),
  );
  const getSources = (uid: string) => [
    {
      pod: new Pod({
        metadata: { name: "web", uid, selfLink: "/web" },
        spec: { containers: [{ name: "web" }] },
      } as never),
      containerName: "web",
    },
  ];
  const sources = observable.box(getSources("a"), { deep: false });
  const { lines, stop } = di.inject(readLogsInjectable)(
    "prod",
    computed(() => sources.get()),
  );
  onTestFinished(() => void stop());
  const getContents = () => lines.get().map(({ content }) => content);
  await expect.poll(getContents).toEqual(["before"]);

  // Two separate actions, since within a single one the reactions would see no change at all.
  runInAction(() => isReady.set(false));
  runInAction(() => isReady.set(true));
  await expect.poll(getContents, { timeout: 3_000 }).toEqual(["before", "after"]);

  // The name stays "web" and only the uid changes, so the pod can be told from the earlier one by
  // nothing but its uid.
  runInAction(() => sources.set(getSources("b")));
  const mark = expect.stringContaining("Another pod has got the name web.");
  await expect.poll(getContents).toEqual(["before", "after", mark, "of another"]);
  expect(open.size).toBe(1);
});
