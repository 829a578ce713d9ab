import { randomUUID } from "node:crypto";
import { inject } from "vitest";
import { startRoad } from "./road.ts";
import { startStandIn } from "./stand-in/start-stand-in.ts";

// How a test uses a cluster:
//
//     // pods.cluster.test.ts
//     import { startCluster } from "#test/cluster/start-cluster.ts";
//
//     it("…", async () => {
//       const cluster = await startCluster();
//       onTestFinished(cluster.stop);
//
//       await cluster.create({ apiVersion: "v1", kind: "ConfigMap", metadata: { name: "one" } });
//       await fetch(`${cluster.address}/api/v1/namespaces/${cluster.namespace}/configmaps`);
//     });
//
// `npm test` runs it on the stand-in: a Kubernetes API without containers, up at once. With
// `TEST_CLUSTER=PROGRAM`, a program that starts a cluster and prints its kubeconfig's path, all files named
// `*.cluster.test.ts` run on that too. There the tests share one cluster, so each keeps to its own
// namespace, and gives unique names to what has none.
//
// What only real containers can do (exec, port forwards, ...): `it.runIf(hasContainers)("…", …)`.

const realCluster = inject("realCluster");

/** Whether the tests run on a real cluster. */
export const hasContainers = realCluster !== undefined;

type SentObject = {
  readonly apiVersion: string;
  readonly kind: string;
  readonly metadata: { readonly name?: string; readonly namespace?: string };
  readonly [key: string]: unknown;
};

/** A cluster, and a namespace of the test's own in it. */
export const startCluster = async () => {
  const cluster = realCluster
    ? { kubeconfig: realCluster, stop: async () => {} }
    : await startStandIn();
  const road = await startRoad(cluster.kubeconfig);
  const namespace = `test-${randomUUID().slice(0, 8)}`;

  /** Asks the cluster as its administrator, on a road of its own that no fault touches. */
  const request = async (
    method: string,
    path: string,
    body?: unknown,
    type = "application/json",
  ) => {
    const response = await fetch(`${ownRoad.address}${path}`, {
      method,
      ...(body !== undefined && {
        body: JSON.stringify(body),
        headers: { "content-type": type },
      }),
    });

    // biome-ignore lint/suspicious/noExplicitAny: answers are as different as their paths
    return { code: response.status, body: (await response.json()) as any };
  };
  const ownRoad = await startRoad(cluster.kubeconfig);

  const create = async (object: SentObject) => {
    const root = object.apiVersion.includes("/") ? "apis" : "api";
    const { body: list } = await request("GET", `/${root}/${object.apiVersion}`);
    const { name, namespaced } = list.resources.find(
      (one: { kind: string; name: string }) => one.kind === object.kind && !one.name.includes("/"),
    );
    const place = namespaced ? `namespaces/${object.metadata.namespace ?? namespace}/` : "";
    const { code, body } = await request(
      "POST",
      `/${root}/${object.apiVersion}/${place}${name}`,
      object,
    );

    if (code !== 201) {
      throw new Error(body.message);
    }

    return body;
  };

  await create({ apiVersion: "v1", kind: "Namespace", metadata: { name: namespace } });

  return {
    ...road,
    /** The path of an administrator's kubeconfig. It leads straight to the cluster. */
    kubeconfig: cluster.kubeconfig,
    namespace,
    request,
    /** Creates an object of any kind, in the test's namespace unless it names another. */
    create,
    stop: async () => {
      if (realCluster) {
        await request("DELETE", `/api/v1/namespaces/${namespace}`);
      }

      await Promise.all([road.stop(), ownRoad.stop()]);
      await cluster.stop();
    },
  };
};

export type TestCluster = Awaited<ReturnType<typeof startCluster>>;
