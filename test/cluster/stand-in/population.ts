/*
 * Fills the store of a cluster with what `population.yaml` describes and, when a number of pods is
 * asked for, with generated nodes and teams. Apart from nodes, which are copied straight into the
 * store, objects are created through `objects`, and a given status is written over them
 * afterwards. Once the pods have started, timestamps move into the past, and a background loop may
 * go on raising restart counts. The order matters: the uids of what was there first are collected
 * before anything is created, and ageing comes after the wait.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { parse } from "yaml";
import type { Kinds } from "./kinds.ts";
import { getHash } from "./life/life.ts";
import type { Objects, SentObject } from "./objects.ts";
import type { Store, StoredObject } from "./store.ts";

type Population = {
  readonly applications: Readonly<
    Record<
      string,
      Readonly<Record<string, readonly [replicas: number, image: string, port: number]>>
    >
  >;
  readonly objects: readonly SentObject[];
};

export type PopulationSize = {
  /** Fills the cluster up to so many pods. */
  readonly pods?: number;
  /** How many pods change in a second, besides those that have a reason to. */
  readonly changes?: number;
};

const hour = 3_600_000;
const podsOfNode = 100;
const podsOfApplication = 25;
/**
 * Should stay a multiple of `podsOfApplication`: 200 / 25 gives each team 8 services.
 */
const podsOfTeam = 200;

const describeApplication = (
  namespace: string,
  name: string,
  [replicas, image, port]: Population["applications"][string][string],
): SentObject[] => {
  // The selectors below match on `app` alone, so the pod template has to carry these labels too.
  const labels = { app: name, "app.kubernetes.io/part-of": namespace };
  const metadata = { name, namespace, labels };
  const container = {
    name,
    image,
    ports: [{ name: "http", containerPort: port }],
    readinessProbe: { httpGet: { path: "/healthz", port: "http" } },
    resources: { requests: { cpu: "100m", memory: "128Mi" }, limits: { memory: "512Mi" } },
  };

  // The port name ties the two together: the service listens on 80 and reaches the container's own
  // port through "http", whatever its number.
  return [
    {
      apiVersion: "apps/v1",
      kind: "Deployment",
      metadata,
      spec: {
        replicas,
        selector: { matchLabels: { app: name } },
        template: { metadata: { labels }, spec: { containers: [container] } },
      },
    },
    {
      apiVersion: "v1",
      kind: "Service",
      metadata,
      spec: {
        selector: { app: name },
        ports: [{ name: "http", port: 80, targetPort: "http" }],
      },
    },
  ];
};

/**
 * Rounds up to whole teams: 250 pods give two teams with 400 replicas, and 0 gives none. The
 * applications of the YAML file come on top of that.
 */
const describeTeams = (pods: number): Population["applications"] =>
  Object.fromEntries(
    Array.from({ length: Math.ceil(pods / podsOfTeam) }, (_, team) => [
      `team-${String(team + 1).padStart(2, "0")}`,
      Object.fromEntries(
        Array.from({ length: podsOfTeam / podsOfApplication }, (__, index) => [
          `service-${index + 1}`,
          [podsOfApplication, `registry.example.com/service-${index + 1}:1.${team}.0`, 8080],
        ]),
      ),
    ]),
  );

/** Lets a part of an object begin earlier. */
const shiftTimes = <T>(part: T, milliseconds: number): T =>
  part &&
  JSON.parse(JSON.stringify(part), (key, value) =>
    key !== "lastHeartbeatTime" && /^\d{4}-\d\d-\d\dT[\d:]+Z$/.test(value)
      ? `${new Date(Date.parse(value) - milliseconds).toISOString().slice(0, 19)}Z`
      : value,
  );

/** Lets all that is there look as if it had begun some hours to some months ago. */
const makeOld = (store: Store, oldest: ReadonlySet<string>) => {
  for (const collection of store.getCollectionNames()) {
    // Matches "/pods" as well as "batch/jobs" and "apps/replicasets".
    const isShortLived = /\/(?:pods|jobs|replicasets)$/.test(collection);

    for (const object of store.list(collection)) {
      const { name, uid } = object.metadata;
      const number = Buffer.from(getHash(name)).readUInt16BE();
      const isOldest = collection === "/namespaces" || oldest.has(uid);
      // The age follows from the name, not from chance. A number of 1000 makes a pod 1 + 1000 % 90
      // = 11 hours old, but a service 1001. The fixed 5000 lies above both ranges, so nothing is
      // older than its namespace.
      const hours = isOldest ? 5_000 : 1 + (number % (isShortLived ? 90 : 4_000));
      const { metadata, status } = object;

      if (collection !== "/events") {
        store.write(collection, {
          ...object,
          metadata: shiftTimes(metadata, hours * hour),
          ...(status && { status: shiftTimes(status, hours * hour) }),
        });
      } else if (object.type === "Normal") {
        // Clusters forget events after an hour.
        store.remove(collection, object);
      }
    }
  }
};

const keepChanging = async (store: Store, changesPerSecond: number) => {
  for (;;) {
    // Ten rounds a second. Without `ref: false`, this endless loop would keep the process from
    // exiting.
    await sleep(100, undefined, { ref: false });
    const pods = store.list("/pods");

    // 20 changes per second make two in each round.
    for (let left = changesPerSecond / 10; left > 0; left -= 1) {
      const pod = pods[Math.floor(Math.random() * pods.length)];
      // With no pods at all, or a pod without container statuses, `first` is undefined and the
      // turn passes without a write.
      const [first, ...others] = pod?.status.containerStatuses ?? [];

      if (pod && first) {
        const restarted = { ...first, restartCount: first.restartCount + 1 };
        store.write("/pods", {
          ...pod,
          status: { ...pod.status, containerStatuses: [restarted, ...others] },
        });
      }
    }
  }
};

/** Fills a cluster with what makes it look like one that people work with. */
export const populate = async (
  store: Store,
  kinds: Kinds,
  objects: Objects,
  { pods = 0, changes = 0 }: PopulationSize,
) => {
  const { applications, objects: others }: Population = parse(
    readFileSync(join(import.meta.dirname, "population.yaml"), "utf8"),
  );
  // The first node serves as the template for further ones. Without it, none are added.
  const [node] = store.list("/nodes");
  const oldest = new Set(
    store
      .getCollectionNames()
      .flatMap((name) => store.list(name).map(({ metadata }) => metadata.uid)),
  );

  // The status is kept out of the creation and then laid over the one that the new object has:
  // given fields win, the others stay.
  const create = ({ status, ...sent }: SentObject) => {
    const { apiVersion = "", kind = "", metadata } = sent;
    const resource = kinds.findByKind(apiVersion, kind);

    if (!resource) {
      throw new Error(`nobody serves ${kind}`);
    }

    const created = objects.create(resource, metadata?.namespace, sent);

    if (status) {
      store.write(resource.collection, { ...created, status: { ...created.status, ...status } });
    }
  };

  // Counts on from the nodes that exist: with one node and 250 pods, it adds node-2 and node-3.
  // The address splits the index into two bytes, so that more than 256 nodes still get distinct
  // ones.
  for (let index = store.list("/nodes").length; node && index < pods / podsOfNode; index += 1) {
    const name = `node-${index + 1}`;
    // The fresh uid also keeps a copy out of `oldest`, so its age comes from its name, unlike that
    // of its template.
    store.write("/nodes", {
      ...node,
      metadata: {
        ...node.metadata,
        name,
        uid: crypto.randomUUID(),
        labels: { ...node.metadata.labels, "kubernetes.io/hostname": name },
      },
      status: {
        ...node.status,
        addresses: [
          { type: "InternalIP", address: `10.0.${2 + (index >> 8)}.${index & 255}` },
          { type: "Hostname", address: name },
        ],
      },
    });
  }

  const all = { ...applications, ...describeTeams(pods) };

  // Namespaces come before their contents. The set keeps "data" from being created twice if the
  // applications have it already.
  for (const name of new Set([...Object.keys(all), "data"])) {
    create({ apiVersion: "v1", kind: "Namespace", metadata: { name } });
  }

  for (const [namespace, ofNamespace] of Object.entries(all)) {
    for (const [name, described] of Object.entries(ofNamespace)) {
      describeApplication(namespace, name, described).forEach(create);
    }
  }

  others.forEach(create);

  // Pods with a node selector or a name that begins with "orders" don't count, as the wait below
  // would never end if they stayed pending.
  const isStarting = ({ metadata, spec, status }: StoredObject) =>
    status.phase === "Pending" && !spec.nodeSelector && !/^orders/.test(metadata.name);

  // Sleeps before the first look, since a list that is still empty would end the wait at once.
  // There is no time limit.
  do {
    await sleep(100);
  } while (store.list("/pods").some(isStarting));

  makeOld(store, oldest);

  if (changes > 0) {
    // Not awaited, because it never returns.
    keepChanging(store, changes);
  }
};
