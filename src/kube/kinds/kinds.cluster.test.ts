/*
 * Runs the actions and stores of several kinds against a cluster that is started anew for each
 * test. The first tests call an injected action and then read the result back over plain HTTP or
 * through another action, so that an action isn't taken at its word. Those under "while somebody
 * looks" mostly subscribe a store or an index and poll until changes in the cluster have come
 * through. The helpers share the cluster and the container that the hook sets before each test.
 */
import { autorun, runInAction } from "mobx";
import { beforeEach, describe, expect, it, onTestFinished } from "vitest";
import type { InjectionToken } from "#core/container/injection-token.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { type StoreParameter, subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import { hasContainers, startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { applicationStoreInjectionToken } from "./application/application-store.ts";
import {
  getCronJobInjectionToken,
  resumeCronJobInjectionToken,
  suspendCronJobInjectionToken,
} from "./cron-job/cron-job-actions.ts";
import {
  deploymentApiInjectionToken,
  deploymentStoreInjectionToken,
} from "./deployment/deployment.ts";
import { getHumanReadableStatus } from "./deployment/deployment-status.ts";
import {
  listIngressClassesInjectionToken,
  setIngressClassAsDefaultInjectionToken,
  unsetIngressClassAsDefaultInjectionToken,
} from "./ingress-class/ingress-class.ts";
import { createJobInjectionToken } from "./job/create-job.ts";
import { evictPodInjectionToken } from "./pod/pod-actions.ts";
import { podsByNodeForInjectionToken } from "./pod/pod-indexes.ts";

const clusterId = "some-cluster";

/**
 * Both are set again before each test. The helpers below read them when called, not when defined,
 * and so must not be called while the file is being collected.
 */
let cluster: TestCluster;
let di: ReturnType<typeof createWindowOnCluster>["di"];

beforeEach(async () => {
  cluster = await startCluster();
  // Registered before the window is made, so that the cluster is stopped even when a later step of
  // the setup throws.
  onTestFinished(cluster.stop);
  const window = createWindowOnCluster(cluster.address);
  runInAction(() => window.namespaces.set([cluster.namespace]));
  di = window.di;
});

/**
 * The long sleep keeps the container running for the length of a test. Without it the pod would
 * finish, and no workload would stay up.
 */
const podSpec = { containers: [{ name: "main", image: "some", command: ["sleep", "1000"] }] };

/**
 * Makes a deployment of one pod whose "app" label is its own name, which the selector must match
 * for Kubernetes to accept it. The deadline of five seconds lets a rollout that is stuck be
 * reported within a test, and without a grace period old pods go at once. Extra labels go on the
 * deployment only, not on its pods.
 */
const createDeployment = (name: string, labels?: Readonly<Record<string, string>>) =>
  cluster.create({
    apiVersion: "apps/v1",
    kind: "Deployment",
    metadata: { name, ...(labels && { labels }) },
    spec: {
      replicas: 1,
      progressDeadlineSeconds: 5,
      selector: { matchLabels: { app: name } },
      template: {
        metadata: { labels: { app: name } },
        spec: { ...podSpec, terminationGracePeriodSeconds: 0 },
      },
    },
  });

/**
 * Gives the body whatever the status code is. An object that isn't there shows up as a body that
 * fails to match, not as a throw.
 */
const read = async (path: string) => (await cluster.request("GET", path)).body;

it("scales workloads, and has them make their pods anew", async () => {
  await createDeployment("web");
  const api = di.inject(deploymentApiInjectionToken, clusterId);
  const web = { name: "web", namespace: cluster.namespace };

  await api.scale(web, 3);
  await api.restart(web);

  // The annotation sits on the pod template, and a changed template is what makes a deployment
  // replace its pods. Finding three replicas here also shows that the restart left the scaling
  // before it alone.
  expect(await read(`/apis/apps/v1/namespaces/${cluster.namespace}/deployments/web`)).toMatchObject(
    {
      spec: {
        replicas: 3,
        template: {
          metadata: {
            annotations: { "kubectl.kubernetes.io/restartedAt": expect.stringMatching(/^20.+Z$/) },
          },
        },
      },
    },
  );

  await expect(api.scale({ ...web, name: "other" }, 3)).rejects.toThrow(
    'deployments.apps "other" not found',
  );
});

it("runs a cron job at once, suspends it and resumes it", async () => {
  const desc = { name: "nightly", namespace: cluster.namespace };
  const path = `/apis/batch/v1/namespaces/${cluster.namespace}`;
  await cluster.create({
    apiVersion: "batch/v1",
    kind: "CronJob",
    metadata: { name: "nightly" },
    spec: {
      schedule: "0 3 * * *",
      jobTemplate: { spec: { template: { spec: { ...podSpec, restartPolicy: "Never" } } } },
    },
  });

  // The cron job is read through the action under test, so its job template has been through the
  // cluster before a job is made of it.
  const cronJob = unwrapResult(await di.inject(getCronJobInjectionToken, clusterId)(desc));
  const job = {
    ...cronJob.spec.jobTemplate,
    metadata: { name: "nightly-manual", namespace: cluster.namespace },
  };
  const createJob = di.inject(createJobInjectionToken, clusterId);
  expect(await createJob({ data: job })).toMatchObject({ isOk: true });
  expect(await read(`${path}/jobs/nightly-manual`)).toMatchObject({ kind: "Job" });
  // The same name a second time is refused by the cluster, and the refusal comes back as a result
  // instead of being thrown.
  expect(await createJob({ data: job })).toMatchObject({
    error: { message: 'jobs.batch "nightly-manual" already exists' },
  });

  await di.inject(suspendCronJobInjectionToken, clusterId)(desc);
  expect(await read(`${path}/cronjobs/nightly`)).toMatchObject({ spec: { suspend: true } });
  await di.inject(resumeCronJobInjectionToken, clusterId)(desc);
  expect(await read(`${path}/cronjobs/nightly`)).toMatchObject({ spec: { suspend: false } });
});

it("marks an ingress class as the default", async () => {
  // Ingress classes belong to no namespace. The name is built from the test's namespace to keep it
  // from clashing with others, and the class is deleted by hand below since removing the namespace
  // would leave it behind.
  const name = `${cluster.namespace}-class`;
  await cluster.create({
    apiVersion: "networking.k8s.io/v1",
    kind: "IngressClass",
    metadata: { name },
    spec: { controller: "example.com/ingress" },
  });
  onTestFinished(async () => {
    await cluster.request("DELETE", `/apis/networking.k8s.io/v1/ingressclasses/${name}`);
  });

  // Lists the classes anew on each call, so that the answer comes from the cluster and not from an
  // object read before the change.
  const isDefault = async () => {
    const classes = unwrapResult(await di.inject(listIngressClassesInjectionToken, clusterId)());

    return classes.find((one) => one.getName() === name)?.isDefault;
  };

  expect(await isDefault()).toBe(false);
  await di.inject(setIngressClassAsDefaultInjectionToken, clusterId)(name);
  expect(await isDefault()).toBe(true);
  await di.inject(unsetIngressClassAsDefaultInjectionToken, clusterId)(name);
  expect(await isDefault()).toBe(false);
});

it("evicts pods as far as their disruption budget lets it", async () => {
  const { namespace } = cluster;
  const evict = di.inject(evictPodInjectionToken, clusterId);
  // Asking for all matching pods to be available leaves no room for an eviction. It selects only
  // the pod labelled "needed"; "free" is under no budget.
  await cluster.create({
    apiVersion: "policy/v1",
    kind: "PodDisruptionBudget",
    metadata: { name: "all" },
    spec: { minAvailable: "100%", selector: { matchLabels: { app: "needed" } } },
  });

  for (const name of ["needed", "free"]) {
    await cluster.create({
      apiVersion: "v1",
      kind: "Pod",
      metadata: { name, labels: { app: name } },
      spec: podSpec,
    });
    // Kubernetes evicts a pod that is still pending without asking its budget, so the refusal
    // below can only be expected once the pod runs.
    await expect
      .poll(async () => (await read(`/api/v1/namespaces/${namespace}/pods/${name}`)).status?.phase)
      .toBe("Running");
  }

  expect(await evict({ name: "free", namespace })).toMatchObject({ isOk: true });
  expect(await evict({ name: "needed", namespace })).toMatchObject({
    isOk: false,
    error: { code: 429, message: expect.stringContaining("disruption budget") },
  });
});

describe("while somebody looks", () => {
  // Injects a store and subscribes it until the test ends, so that it keeps up with the cluster
  // while the test polls it.
  const follow = async <Store extends BaseKubeObjectStore>(
    token: InjectionToken<Promise<Store>, StoreParameter>,
  ) => {
    const store = await di.inject(token, { clusterId });
    const subscribeStores = await di.inject(subscribeStoresInjectionToken, { clusterId });
    const unsubscribe = subscribeStores([store]);
    onTestFinished(() => void unsubscribe());

    return store;
  };

  // A strategic merge matches containers by their name. An image set for "main" thus leaves its
  // command in place, where a plain merge patch would replace the whole list of containers.
  const patch = (name: string, value: object) =>
    cluster.request(
      "PATCH",
      `/apis/apps/v1/namespaces/${cluster.namespace}/deployments/${name}`,
      value,
      "application/strategic-merge-patch+json",
    );

  const setImage = (name: string, image: string) =>
    patch(name, { spec: { template: { spec: { containers: [{ name: "main", image }] } } } });

  it("finds the pods of many nodes with one list and one watch", async () => {
    const getPods = await di.inject(podsByNodeForInjectionToken, { clusterId });
    const counts = new Map<string, number>();

    for (const node of ["a", "b", "c"]) {
      // An autorun runs at once and again whenever the pods of its node change. What it returns
      // stops it, and is called when the test ends.
      onTestFinished(autorun(() => counts.set(node, getPods({ node }).get().length)));
    }

    // The pods are made only once the watch is open, so that they have to arrive through it and
    // not through the list.
    await expect.poll(() => cluster.getWatches()).toHaveLength(1);

    for (const [name, nodeName] of Object.entries({ one: "a", two: "b", three: "b" })) {
      await cluster.create({
        apiVersion: "v1",
        kind: "Pod",
        metadata: { name },
        spec: { ...podSpec, nodeName },
      });
    }

    // Pod "one" is on node a, "two" and "three" are on b and none is on c. The map keeps the order
    // in which the nodes were first set.
    await expect.poll(() => [...counts.values()]).toEqual([1, 2, 0]);
    // One list and one watch serve all three nodes. A request for each node would make this number
    // grow.
    expect(cluster.requests).toHaveLength(2);
  });

  // The stand-in rolls nothing out.
  it.runIf(hasContainers)("tells how a deployment gets along", async () => {
    const store = await follow(deploymentStoreInjectionToken);
    await createDeployment("web");

    // Gives undefined until the store has the deployment, which the polls below simply wait out.
    const getStatus = () => {
      const deployment = store.getByName("web", cluster.namespace);

      return deployment && getHumanReadableStatus(deployment);
    };

    await expect.poll(getStatus).toBe("Running");
    await patch("web", { spec: { paused: true } });
    await expect.poll(getStatus).toBe("Paused");
    // The image changes while the rollout is paused, so nothing happens until the next patch
    // resumes it. The pod can't start then, and the status goes from updating to stalled once the
    // deadline of five seconds has passed.
    await setImage("web", "missing");
    await patch("web", { spec: { paused: false } });
    await expect.poll(getStatus).toBe("Updating");
    await expect.poll(getStatus).toBe("Stalled");
    await setImage("web", "some");
    await expect.poll(getStatus).toBe("Running");
    await patch("web", { spec: { replicas: 0 } });
    await expect.poll(getStatus).toBe("Stopped");
  });

  it("finds an application that nobody looks at yet", async () => {
    await createDeployment("front", { "app.kubernetes.io/name": "shop" });
    // Nothing subscribes the store here, unlike in the other tests: load alone has to find the
    // workloads, and has to reject where there are none.
    const store = await di.inject(applicationStoreInjectionToken, { clusterId });

    expect(
      (await store.load({ name: "shop", namespace: cluster.namespace })).getWorkloads(),
    ).toEqual([expect.objectContaining({ kind: "Deployment" })]);
    await expect(store.load({ name: "none", namespace: cluster.namespace })).rejects.toThrow();
  });

  it.runIf(hasContainers)(
    "tells of an application that a workload fails that has joined it",
    async () => {
      const store = await follow(applicationStoreInjectionToken);
      const labels = { "app.kubernetes.io/name": "shop", "app.kubernetes.io/version": "1.2" };
      await createDeployment("front", labels);

      // Reads version, number of workloads and status together, so that a poll passes only when
      // all three hold at the same moment.
      const getShop = () => {
        const shop = store.getByName("shop", cluster.namespace);

        return shop && [shop.getVersion(), shop.getWorkloads().length, shop.getStatus()];
      };

      await expect.poll(getShop).toEqual(["1.2", 1, "Running"]);
      await createDeployment("back", labels);
      // The second workload carries the same labels and so joins the same application. Its missing
      // image keeps its pod from running, which pulls the status of the whole down although the
      // first still runs.
      await setImage("back", "missing");
      await expect.poll(getShop).toEqual(["1.2", 2, "Pending"]);
    },
  );
});
