/*
 * Checks which text a pod with issues gets, with the events of the cluster replaced by three fixed
 * warnings. Each case builds its own container, so nothing carries over from one to the next, and
 * asks it for the status texts registered for pods of `v1`.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { provide } from "#core/container/injectable.ts";
import { KubeEvent } from "#kube/kinds/event/event.ts";
import { eventsForObjectForInjectionToken } from "#kube/kinds/event/events-for-object.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { kubeObjectStatusTextInjectionToken } from "#resources/object-status/contracts.ts";
import { eventStatusTexts } from "./event-statuses.ts";

const getWarning = (message: string, lastTimestamp: string) =>
  new KubeEvent({ type: "Warning", message, lastTimestamp });
/**
 * The latest stands in the middle, so taking either the first or the last of the list would not
 * give "No node has room".
 */
const events = [
  getWarning("Failed to pull image", "2027-01-01T10:00:00Z"),
  getWarning("No node has room", "2027-01-01T12:00:00Z"),
  getWarning("Failed to mount", "2027-01-01T11:00:00Z"),
];

it.each([
  [
    "what a container waits for",
    { state: { waiting: { message: "back-off 5m0s" } } },
    "back-off 5m0s",
  ],
  ["else the warning that was seen last", { state: {} }, "No node has room"],
])("a pod that has issues tells %s", async (_, containerStatus, text) => {
  const di = createContainer("test");
  di.register(
    eventStatusTexts,
    provide(eventsForObjectForInjectionToken, async () => () => computed(() => events)),
  );
  const tokens = kubeObjectStatusTextInjectionToken.for("v1").for("Pod");
  const [getText] = di.injectMany(tokens, { clusterId: "some", tabId: "some" });
  const pod = new Pod({ status: { phase: "Pending", containerStatuses: [containerStatus] } });

  // The injectable is made asynchronously, hence the `await`. A missing one gives undefined and
  // fails the comparison.
  expect((await getText)?.(pod)?.text).toBe(text);
});
