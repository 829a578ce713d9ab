/*
 * Checks how kinds turn the data of a cluster into words, numbers and lists, without a cluster to
 * ask. Objects are built from just the fields that a case needs, which also shows that the readers
 * cope with the rest being absent. Most tests are tables whose rows pair an expected text with its
 * input, and several rows exist to fix which of two competing signs wins. The clock is set for
 * cron jobs, and requests are answered by a small object for evictions.
 */
import { describe, expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { JsonApiErrorParsed } from "#kube/api/json-api.ts";
import { useFakeTime } from "#testing/time.ts";
import { getApplicationStatusByPods } from "./application/application.ts";
import { CronJob, isCronJob } from "./cron-job/cron-job.ts";
import { Deployment } from "./deployment/deployment.ts";
import { getHumanReadableStatus } from "./deployment/deployment-status.ts";
import { EndpointSlice } from "./endpoint-slice/endpoint-slice.ts";
import { Ingress } from "./ingress/ingress.ts";
import { Node } from "./node/node.ts";
import { Pod, PodApi } from "./pod/pod.ts";
import { getPodStatusText } from "./pod/pod-status-text.ts";
import {
  getConditionsWithStatus,
  getPodStatus,
  getTemplatedImages,
  isDefaultClass,
  isSchedulable,
} from "./readers.ts";
import { formatServicePort, Service } from "./service/service.ts";

/**
 * The extra status is spread after the phase, next to which it may put conditions, a reason or
 * container statuses.
 */
const getPod = (phase: string, status: object = {}) => new Pod({ status: { phase, ...status } });
/**
 * Writes conditions in short: "Initialized !Ready" becomes Initialized with status "True" and
 * Ready with status "False".
 */
const toConditions = (types: string) =>
  types.split(" ").map((type) => ({
    type: type.replace("!", ""),
    status: type.startsWith("!") ? "False" : "True",
  }));

describe("a pod", () => {
  // The phase alone doesn't decide. A running pod that isn't ready is pending, and a reason such
  // as "Evicted" is shown in place of the failed phase. The last row stays "Running" but has
  // issues all the same, because an init container is in a crash loop.
  it.each([
    ["Running", getPod("Running", { conditions: toConditions("Initialized Ready") }), false],
    ["Pending", getPod("Running", { conditions: toConditions("Initialized !Ready") }), true],
    ["Pending", getPod("Unknown"), true],
    ["Evicted", getPod("Failed", { reason: "Evicted" }), true],
    [
      "Running",
      getPod("Running", {
        conditions: toConditions("Initialized Ready"),
        initContainerStatuses: [{ state: { waiting: { reason: "CrashLoopBackOff" } } }],
      }),
      true,
    ],
  ])("is %s (%#)", (status, pod, hasIssues) => {
    expect(pod.getStatus()).toBe(status);
    expect(pod.hasIssues()).toBe(hasIssues);
  });

  // A 400 makes the API try the older version after the newer. A 403 is an answer about the
  // eviction itself, so a second try must not follow.
  it.each([
    [400, ["policy/v1", "policy/v1beta1"]],
    [403, ["policy/v1"]],
  ])("is evicted in an older way only where the newer is not known: %i", async (code, versions) => {
    // Keeps the versions in the order they were asked for, so the test checks both the order and
    // that nothing more was sent.
    const asked: unknown[] = [];
    const request = {
      postV2: async ({ data }: { readonly data: { readonly apiVersion: string } }) => {
        asked.push(data.apiVersion);

        return result.error(new JsonApiErrorParsed({}, ["refused"], code));
      },
    };
    const log = { logInfo: noop, logWarn: noop, logError: noop };
    // Only the one method that an eviction calls is there, which is why the request object has to
    // be cast.
    const api = new PodApi({
      ...log,
      setControlledTimeout: () => noop,
      maybeKubeApi: request as never,
    });

    await expect(api.evict({ name: "web", namespace: "shop" })).rejects.toThrow();
    expect(asked).toEqual(versions);
  });

  const waiting = (reason: string) => ({ state: { waiting: { reason } } });
  // Ends with exit code 1 unless the case gives another, as those with exit code 0 do to stand for
  // a container that completed.
  const terminated = (end: object) => ({ state: { terminated: { exitCode: 1, ...end } } });
  const running = { ready: true, started: true, state: { running: {} } };

  // One waiting container outweighs a running one beside it, and init containers are told of
  // before the others until they have completed. In the last row a container runs while the pod
  // has no Ready condition, so the pod is "NotReady" although the other one completed.
  it.each([
    ["CrashLoopBackOff", { containerStatuses: [running, waiting("CrashLoopBackOff")] }],
    ["Signal:9", { containerStatuses: [terminated({ signal: 9 })] }],
    ["Init:0/1", { initContainerStatuses: [waiting("PodInitializing")] }],
    ["Init:Error", { initContainerStatuses: [terminated({ reason: "Error" })] }],
    [
      "ContainerCreating",
      {
        initContainerStatuses: [terminated({ exitCode: 0, reason: "Completed" })],
        containerStatuses: [waiting("ContainerCreating")],
      },
    ],
    ["SchedulingGated", { phase: "Pending", conditions: [{ reason: "SchedulingGated" }] }],
    [
      "NotReady",
      { containerStatuses: [terminated({ exitCode: 0, reason: "Completed" }), running] },
    ],
  ])("has the status %s, as kubectl says", (text, status) => {
    // The one init container in the spec is the total in "Init:0/1"; the zero is how many have
    // completed.
    const pod = new Pod({ spec: { initContainers: [{ name: "setup" }] }, status });

    expect(getPodStatusText(pod)).toBe(text);
  });

  // The port is given by name and has to be looked up among the container's ports, here "web" to
  // 8080. Numbers that the probe leaves out are shown as 0, and only the period of 10 is given.
  it("tells what its probes do", () => {
    const container = {
      name: "main",
      ports: [{ name: "web", containerPort: 8080 }],
      livenessProbe: { httpGet: { port: "web", path: "/healthz" }, periodSeconds: 10 },
    };

    expect(new Pod({}).getLivenessProbe(container)).toEqual([
      "http-get",
      "http://:8080/healthz",
      "delay=0s",
      "timeout=0s",
      "period=10s",
      "#success=0",
      "#failure=0",
    ]);
  });
});

// The rows fix which sign comes first. Without a status the word is "Unknown" even for zero
// replicas, zero replicas win over a pause, and a pause wins over a missed deadline. With the
// deadline missed, one unavailable replica of one is "Unavailable", but one of two is "Error". One
// ready replica of two, with no conditions at all, is "Scaling".
it.each([
  ["Unknown", { replicas: 0 }, undefined],
  ["Stopped", { replicas: 0 }, { conditions: [["Progressing", "DeploymentPaused", "Unknown"]] }],
  [
    "Paused",
    { replicas: 1 },
    {
      conditions: [
        ["Progressing", "DeploymentPaused", "Unknown"],
        ["Progressing", "ProgressDeadlineExceeded", "False"],
      ],
    },
  ],
  [
    "Unavailable",
    { replicas: 1 },
    { unavailableReplicas: 1, conditions: [["Progressing", "ProgressDeadlineExceeded", "False"]] },
  ],
  [
    "Error",
    { replicas: 2 },
    { unavailableReplicas: 1, conditions: [["Progressing", "ProgressDeadlineExceeded", "False"]] },
  ],
  [
    "Pending",
    { replicas: 1 },
    {
      observedGeneration: 1,
      unavailableReplicas: 1,
      conditions: [["Available", "MinimumReplicasAvailable", "True"]],
    },
  ],
  ["Scaling", { replicas: 2 }, { observedGeneration: 1, readyReplicas: 1, conditions: [] }],
])("a deployment is %s (%#)", (word, spec, status) => {
  // Spells out the short triples of type, reason and status. A row without a status stays without
  // one, which the first row depends on.
  const conditions = status?.conditions.map(([type, reason, held]) => ({
    type,
    reason,
    status: held,
  }));

  expect(
    getHumanReadableStatus(new Deployment({ spec, status: status && { ...status, conditions } })),
  ).toBe(word);
});

// The clock stands at 07:28:00. A run due at that very moment still counts as next, as the first
// row shows, while a last run an hour back on a schedule of every minute gives none. One o'clock
// in Karachi is 08:00 in UTC. An impossible date, an unreadable schedule and an unknown time zone
// give undefined and must not throw.
it.each([
  ["*/1 * * * *", "2015-10-21T07:27:30Z", undefined, "2015-10-21T07:28:00.000Z"],
  ["*/1 * * * *", "2015-10-21T06:28:00Z", undefined, undefined],
  ["0 13 * * *", "2015-10-20T08:00:00Z", "Asia/Karachi", "2015-10-21T08:00:00.000Z"],
  ["0 0 30 2 *", "2015-10-20T04:00:00Z", undefined, undefined],
  ["at noon", "2015-10-20T04:00:00Z", undefined, undefined],
  ["0 9 * * *", "2015-10-20T04:00:00Z", "No/Where", undefined],
])(
  'a cron job of "%s" that ran at %s runs next at %s',
  (schedule, lastScheduleTime, timeZone, next) => {
    useFakeTime("2015-10-21T07:28:00Z");
    const cronJob = new CronJob({ spec: { schedule, timeZone }, status: { lastScheduleTime } });

    expect(cronJob.getNextExecutionTime()).toBe(next);
    // Only the 30th of February is a schedule that can never come. One that can't be read, or
    // whose zone is unknown, is not taken for it.
    expect(cronJob.isNeverRun()).toBe(schedule === "0 0 30 2 *");
  },
);

// The API group has to be "batch" exactly, whatever the version after it. A group that merely
// begins with the same word doesn't count, nor does a bare "v1", which has no group.
it("an object is of its kind in any version that a cluster serves", () => {
  const versions = ["batch/v1beta1", "batch/v1", "batch.example.com/v1", "v1"];

  expect(versions.map((apiVersion) => isCronJob({ apiVersion, kind: "CronJob" }))).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

it("a node tells of its roles, and that it takes no more pods", () => {
  const node = new Node({
    metadata: {
      labels: { "node-role.kubernetes.io/control-plane": "", "kubernetes.io/role": "master" },
    },
    spec: { unschedulable: true },
    status: { conditions: toConditions("Ready MemoryPressure !DiskPressure") },
  });

  // The first role is the end of a label's name and the second is a label's value.
  expect(node.getRoleLabels()).toBe("control-plane, master");
  // Being closed to new pods is put first, as if it were a condition, and DiskPressure is left out
  // because its status is "False".
  expect(node.getNodeConditionText()).toBe("SchedulingDisabled Ready MemoryPressure");
  expect(node.getWarningConditions()).toMatchObject([{ type: "MemoryPressure" }]);
  expect(new Node({}).getOperatingSystem()).toBe("linux");
});

// A target port that differs is shown after the colon, be it a number or a name. Where it equals
// the port, the node port takes its place, and a node port of 0 counts as none. Without a protocol
// the slash goes too.
it.each([
  ["80:8080/TCP", { port: 80, targetPort: 8080, protocol: "TCP" }],
  ["80:8443/TCP", { port: 80, targetPort: 80, nodePort: 8443, protocol: "TCP" }],
  ["443", { port: 443, targetPort: 443, nodePort: 0 }],
  ["80:web/TCP", { port: 80, targetPort: "web", protocol: "TCP" }],
])("a service shows its port as %s", (text, port) => {
  expect(formatServicePort(port)).toBe(text);
});

// The external IPs in the spec don't make it active. Only an entry in the load balancer's status
// does, and a host name there is enough.
it("a load balancer is pending until it has an address", () => {
  const getStatus = (ingress: readonly object[]) =>
    new Service({
      spec: { type: "LoadBalancer", externalIPs: ["1.2.3.4"] },
      status: { loadBalancer: { ingress } },
    }).getStatus();

  expect(getStatus([])).toBe("Pending");
  expect(getStatus([{ hostname: "some.host" }])).toBe("Active");
});

// A host listed under TLS gets "https" and adds 443 to the ports. With rules, the ports are those
// that the ingress listens on; with a default backend alone, it is the port of that backend.
it("an ingress shows where it leads", () => {
  const backend = { service: { name: "web", port: { number: 8080 } } };
  const ingress = new Ingress({
    spec: {
      rules: [{ host: "a.com", http: { paths: [{ path: "/b", backend }] } }],
      tls: [{ hosts: ["a.com"] }],
    },
  });

  expect(ingress.getRoutes()).toEqual(["https://a.com/b ⇢ web:8080"]);
  expect(ingress.getPorts()).toBe("80, 443");
  expect(new Ingress({ spec: { defaultBackend: backend } }).getPorts()).toBe("8080");
});

// Two addresses with two ports make four pairs, grouped by address. A port without a number is
// shown as a dash.
it("an endpoint slice shows every address with every port", () => {
  const endpoints = [{ addresses: ["10.0.0.1", "10.0.0.2"] }];

  expect(String(new EndpointSlice({ endpoints, ports: [{ port: 80 }, {}] }))).toBe(
    "10.0.0.1:80, 10.0.0.1:-, 10.0.0.2:80, 10.0.0.2:-",
  );
  expect(String(new EndpointSlice({ endpoints }))).toBe("<none>");
});

// No pods at all is "Pending", pods that succeeded count as fine, and a single failed one
// outweighs those that wait.
it.each([
  ["Pending", []],
  ["Running", ["Succeeded"]],
  ["Pending", ["Succeeded", "Waiting"]],
  ["Failed", ["Waiting", "Failed"]],
])("an application is %s with pods that are %j", (status, phases) => {
  expect(getApplicationStatusByPods(phases.map((phase) => getPod(phase)))).toBe(status);
});

// The readers take plain objects of the same shape as well as instances of the classes. They are
// called while this table is built, so one that throws stops the whole file from being collected.
// Images of containers come before those of init containers, and a container without an image is
// skipped.
it.each([
  ["Running", getPodStatus(getPod("Running", { conditions: toConditions("Initialized Ready") }))],
  ["Evicted", getPodStatus({ status: { reason: "Evicted" } })],
  [
    ["Ready"],
    getConditionsWithStatus({ status: { conditions: toConditions("Ready !A") } }, "True"),
  ],
  [
    ["web", "setup"],
    getTemplatedImages({
      spec: {
        template: {
          spec: { containers: [{ image: "web" }, {}], initContainers: [{ image: "setup" }] },
        },
      },
    }),
  ],
  [
    true,
    isDefaultClass({
      metadata: { annotations: { "ingressclass.kubernetes.io/is-default-class": "true" } },
    }),
  ],
  [false, isSchedulable({ spec: { unschedulable: true } })],
])("is read from plain data as well: %j", (expected, told) => {
  expect(told).toEqual(expected);
});
