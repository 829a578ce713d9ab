import { randomUUID } from "node:crypto";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { inject } from "vitest";
import { readKubeconfig, writeKubeconfig } from "./kubeconfigs.ts";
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
  readonly metadata: {
    readonly name?: string;
    readonly namespace?: string;
    readonly annotations?: Readonly<Record<string, string>>;
    readonly labels?: Readonly<Record<string, string>>;
  };
  readonly [key: string]: unknown;
};

type Rule = {
  readonly verbs: readonly string[];
  readonly apiGroups?: readonly string[];
  readonly resources?: readonly string[];
  readonly nonResourceURLs?: readonly string[];
};

type Rights = {
  /** What a user may do in the whole cluster. */
  readonly everywhere?: readonly Rule[];
  /** What a user may do in single namespaces, by their names. */
  readonly within?: Readonly<Record<string, readonly Rule[]>>;
};

/** A cluster, and a namespace of the test's own in it. */
export const startCluster = async () => {
  const cluster = realCluster
    ? { kubeconfig: realCluster, stop: async () => {} }
    : await startStandIn();
  const folder = await mkdtemp(join(tmpdir(), "test-cluster-"));
  const road = await startRoad(cluster.kubeconfig);
  const ownRoad = await startRoad(cluster.kubeconfig);
  const namespace = `test-${randomUUID().slice(0, 8)}`;
  const pathsToRemove: string[] = [];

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

    // What no API serves yet is told in plain text.
    const isJson = response.headers.get("content-type")?.startsWith("application/json");

    // biome-ignore lint/suspicious/noExplicitAny: answers are as different as their paths
    return { code: response.status, body: (isJson ? await response.json() : undefined) as any };
  };

  const create = async (object: SentObject) => {
    const root = object.apiVersion.includes("/") ? "apis" : "api";
    const { body: list } = await request("GET", `/${root}/${object.apiVersion}`);
    const { name, namespaced } = list.resources.find(
      (one: { kind: string; name: string }) => one.kind === object.kind && !one.name.includes("/"),
    );
    const place = namespaced ? `namespaces/${object.metadata.namespace ?? namespace}/` : "";
    const path = `/${root}/${object.apiVersion}/${place}${name}`;
    let { code, body } = await request("POST", path, object);

    // The test before has removed one of this name, and the cluster takes its time.
    while (code === 409 && /being deleted/.test(body.message)) {
      await setTimeout(200);
      ({ code, body } = await request("POST", path, object));
    }

    if (code !== 201) {
      throw new Error(body.message);
    }

    if (!namespaced) {
      pathsToRemove.push(`${path}/${body.metadata.name}`);
    }

    return body;
  };

  const createUser = async ({ everywhere, within = {} }: Rights) => {
    const name = `user-${randomUUID().slice(0, 8)}`;
    const rbac = { apiVersion: "rbac.authorization.k8s.io/v1", metadata: { name } };
    const subjects = [{ kind: "ServiceAccount", name, namespace }];
    await create({ apiVersion: "v1", kind: "ServiceAccount", metadata: { name } });

    if (everywhere) {
      await create({ ...rbac, kind: "ClusterRole", rules: everywhere });
      const roleRef = { kind: "ClusterRole", name };
      await create({ ...rbac, kind: "ClusterRoleBinding", roleRef, subjects });
    }

    for (const [ofRole, rules] of Object.entries(within)) {
      const metadata = { name, namespace: ofRole };
      await create({ ...rbac, metadata, kind: "Role", rules });
      const roleRef = { kind: "Role", name };
      await create({ ...rbac, metadata, kind: "RoleBinding", roleRef, subjects });
    }

    const { body } = await request(
      "POST",
      `/api/v1/namespaces/${namespace}/serviceaccounts/${name}/token`,
      { apiVersion: "authentication.k8s.io/v1", kind: "TokenRequest", spec: {} },
    );
    const { token } = body.status;
    const { server, login } = readKubeconfig(cluster.kubeconfig);
    const kubeconfig = join(folder, name);
    await writeKubeconfig(kubeconfig, { name, server, ca: login.ca }, { token });

    return { token: String(token), kubeconfig };
  };

  const kubeconfigOfRoad = join(folder, "road");
  await writeKubeconfig(kubeconfigOfRoad, { name: "road", server: road.address });
  await create({ apiVersion: "v1", kind: "Namespace", metadata: { name: namespace } });

  return {
    ...road,
    /** The path of an administrator's kubeconfig. It leads straight to the cluster. */
    kubeconfig: cluster.kubeconfig,
    /** One that leads over the road, where things can go wrong. */
    kubeconfigOfRoad,
    namespace,
    request,
    /** Creates an object of any kind, in the test's namespace unless it names another. */
    create,
    /** Somebody who may do nothing else than what is given. The token works on the road, too. */
    createUser,
    stop: async () => {
      if (realCluster) {
        await Promise.all(pathsToRemove.map((path) => request("DELETE", path)));
      }

      await Promise.all([road.stop(), ownRoad.stop(), rm(folder, { recursive: true })]);
      await cluster.stop();
    },
  };
};

export type TestCluster = Awaited<ReturnType<typeof startCluster>>;
