/*
 * Turns workload objects into the pods they ask for. Each reconciler that createWorkloads returns
 * takes one object, compares its specification with the dependents found through life, creates or
 * removes what differs, and then writes the object's status. Deployments don't touch pods
 * themselves: they create and scale replica sets, and the reconciler of those makes the pods.
 * Stateful sets and daemon sets share one routine that fills named or node-bound places. Pod
 * counts in a status come from the list read at the start of a run, so the effect of its own
 * creations and removals shows up in a later run.
 */
import { generateName } from "../name-endings.ts";
import { getNow } from "../objects.ts";
import type { StoredObject } from "../store.ts";
import {
  type Dependent,
  getHash,
  type Life,
  type Status,
  withConditions,
  withoutZeros,
} from "./life.ts";
import { isActive, isReady } from "./pods.ts";
import { fitsNode } from "./scheduler.ts";

/** Keeps one kind's objects as their specification wants them. */
export type Reconcile = (object: StoredObject) => void;

const revisionKey = "deployment.kubernetes.io/revision";
/**
 * A set without the annotation counts as revision 0, so that it sorts below the first numbered
 * one.
 */
const getRevision = ({ metadata }: StoredObject) =>
  Number(metadata.annotations?.[revisionKey] ?? 0);

/** The reconcilers of objects that stand for pods: deployments, jobs and the like. */
export const createWorkloads = (life: Life): Readonly<Record<string, Reconcile>> => {
  const { createFor, getDependents, change, remove, report } = life;

  // Replaces the status as a whole: a field that the new status leaves out is gone, even if an
  // earlier run wrote it.
  const setStatus = (collection: string, object: StoredObject, status: Status) =>
    change(collection, object, (current) => ({ ...current, status }));

  const getPods = (owner: StoredObject) =>
    getDependents(owner, "/pods").map(({ object }) => object);

  const createPod = (
    owner: Dependent,
    { metadata, spec }: StoredObject,
    { name, nodeName, labels }: { name?: string; nodeName?: string; labels?: object } = {},
  ) => {
    // Without a given name, an owner "web" yields "web-" and five random characters.
    const beginning = `${owner.object.metadata.name}-`;
    const { namespace } = owner.object.metadata;
    // The name and the labels stand after the template's metadata and so win over it. Labels
    // passed by the caller win over the template's labels in turn, which keepPlaces needs for its
    // revision label. A nodeName is only set where one was given.
    const pod = createFor(owner, "/pods", {
      metadata: {
        ...(!name && { generateName: beginning }),
        ...metadata,
        name: name ?? generateName(life.store, "/pods", namespace, beginning),
        labels: { ...metadata?.labels, ...labels },
      },
      spec: { ...spec, ...(nodeName && { nodeName }) },
    });
    // The component is the singular of the collection without its group: "apps/replicasets"
    // becomes "replicaset-controller", "batch/jobs" becomes "job-controller".
    report(owner, {
      reason: "SuccessfulCreate",
      message: `Created pod: ${pod.metadata.name}`,
      component: `${owner.collection.replace(/^.*\/(.*)s$/, "$1")}-controller`,
    });
  };

  const keepReplicas = (object: StoredObject) => {
    const owner = { collection: "apps/replicasets", object };
    const { replicas, template } = object.spec;
    // Pods that are no longer active don't count, so they get replacements, and they aren't
    // candidates for removal below either.
    const pods = getPods(object).filter(isActive);
    const ready = pods.filter(isReady).length;

    // With 3 replicas and 1 active pod, missing goes 2, 1 and two pods are made. With a surplus it
    // starts negative and the loop doesn't run.
    for (let missing = replicas - pods.length; missing > 0; missing -= 1) {
      createPod(owner, template);
    }

    // Ready pods are sorted to the front, so the surplus cut off behind the first replicas
    // consists of unready pods as far as there are any. With 2 replicas and the pods ready,
    // unready, ready, the unready one goes. With too few pods the slice is empty.
    for (const pod of pods
      .toSorted((one, other) => Number(isReady(other)) - Number(isReady(one)))
      .slice(replicas)) {
      remove("/pods", pod);
    }

    setStatus(owner.collection, object, {
      replicas: pods.length,
      ...withoutZeros({
        fullyLabeledReplicas: pods.length,
        readyReplicas: ready,
        availableReplicas: ready,
        observedGeneration: object.metadata.generation,
      }),
    });
  };

  const rollOut = (object: StoredObject) => {
    const owner = { collection: "apps/deployments", object };
    const { replicas, template, paused, strategy } = object.spec;
    // The hash of the pod template ties a deployment to its current replica set. A changed
    // template has no set with that hash yet, which is what starts a rollout; a change of replicas
    // alone keeps the hash.
    const hash = getHash(template);
    const sets = getDependents(object, "apps/replicasets").map((one) => one.object);
    // The 0 covers a deployment without sets, where Math.max would otherwise give -Infinity.
    const revision = Math.max(0, ...sets.map(getRevision));
    const isCurrent = ({ metadata }: StoredObject) =>
      metadata.labels?.["pod-template-hash"] === hash;
    const others = sets.filter((set) => !isCurrent(set));
    // Status fields that are zero are left out when a set's status is written, so a missing one
    // has to count as 0.
    const sum = (field: string, of = sets) =>
      of.reduce((total, { status }) => total + (status[field] ?? 0), 0);

    // Does nothing when the set already has the wanted size, so repeated runs neither write the
    // set nor report the event again.
    const scale = (set: StoredObject, wanted: number) => {
      if (set.spec.replicas !== wanted) {
        report(owner, {
          reason: "ScalingReplicaSet",
          message: `Scaled ${wanted > set.spec.replicas ? "up" : "down"} replica set ${set.metadata.name} from ${set.spec.replicas} to ${wanted}`,
          component: "deployment-controller",
        });
        change("apps/replicasets", set, (current) => ({
          ...current,
          spec: { ...current.spec, replicas: wanted },
        }));
      }
    };

    let current = sets.find(isCurrent);

    // A paused deployment gets no new set, though its existing ones are still scaled below. When
    // the template returns to an earlier one, its old set is found by the hash and renumbered:
    // with revisions 1, 2 and 3, going back to 1 makes that set 4. It then holds the highest
    // revision, so the next run leaves it alone.
    if (!current && !paused) {
      // The hash goes into the labels of the set, its selector and its pod template alike. The
      // selector and the pod labels must agree, and the hash keeps the pods of one set apart from
      // those of the deployment's other sets.
      const labels = { ...template.metadata?.labels, "pod-template-hash": hash };
      // The set starts with 0 replicas and is scaled further down in the same run, so that its
      // first size follows the same limits and is reported like any other scaling.
      current = createFor(owner, "apps/replicasets", {
        metadata: {
          name: `${object.metadata.name}-${hash}`,
          labels,
          annotations: { [revisionKey]: String(revision + 1) },
        },
        spec: {
          replicas: 0,
          selector: {
            matchLabels: { ...object.spec.selector.matchLabels, "pod-template-hash": hash },
          },
          template: { ...template, metadata: { ...template.metadata, labels } },
        },
      });
    } else if (current && getRevision(current) < revision) {
      // Somebody went back to it.
      current = change("apps/replicasets", current, (set) => ({
        ...set,
        metadata: {
          ...set.metadata,
          annotations: { ...set.metadata.annotations, [revisionKey]: String(revision + 1) },
        },
      }));
    }

    if (current) {
      const ready = current.status.readyReplicas ?? 0;
      // A rolling update may exceed the wanted size by a quarter, rounded up: 1 extra for 4
      // replicas, 2 for 5. Recreate allows none.
      const surge = strategy.type === "Recreate" ? 0 : Math.ceil(replicas / 4);
      const old = others.reduce((total, { spec }) => total + spec.replicas, 0);
      // With 4 replicas, a surge of 1 and 4 old ones, a new set goes to 4 + 1 - 4 = 1. Without old
      // ones it goes to 4 at once. The inner maximum keeps a set that has grown from shrinking
      // during the rollout; the outer minimum shrinks it when the deployment itself is scaled
      // down. With Recreate the sum is 0 until the old sets are at 0.
      scale(current, Math.min(replicas, Math.max(current.spec.replicas, replicas + surge - old)));
      // What the old sets may keep between them is what the new set can't yet serve. With 4
      // replicas and 1 ready, 3 are left: two old sets of 2 each then go to 2 and 1. Recreate
      // leaves them nothing from the start.
      let left = strategy.type === "Recreate" ? 0 : Math.max(0, replicas - ready);

      for (const set of others) {
        scale(set, Math.min(set.spec.replicas, left));
        left -= Math.min(set.spec.replicas, left);
      }
    }

    // A quarter of the replicas, rounded down, may be missing while the deployment still counts as
    // available: 3 of 4 are enough, but 3 replicas need all 3.
    const available = sum("availableReplicas");
    // Being done also requires that the old sets report no more pods, not just that they were told
    // to scale to 0.
    const isDone = current?.status.availableReplicas === replicas && sum("replicas", others) === 0;
    change(owner.collection, object, (deployment) => ({
      ...deployment,
      metadata: {
        ...deployment.metadata,
        annotations: {
          ...deployment.metadata.annotations,
          ...(current && { [revisionKey]: String(getRevision(current)) }),
        },
      },
      status: {
        ...withoutZeros({
          observedGeneration: deployment.metadata.generation,
          replicas: sum("replicas"),
          updatedReplicas: current?.status.replicas,
          readyReplicas: sum("readyReplicas"),
          availableReplicas: available,
          unavailableReplicas: Math.max(0, replicas - available),
        }),
        conditions: withConditions(
          deployment.status.conditions,
          available >= replicas - Math.floor(replicas / 4)
            ? ({
                type: "Available",
                status: "True",
                reason: "MinimumReplicasAvailable",
                message: "Deployment has minimum availability.",
              } as Status)
            : {
                type: "Available",
                status: "False",
                reason: "MinimumReplicasUnavailable",
                message: "Deployment does not have minimum availability.",
              },
          {
            type: "Progressing",
            status: "True",
            reason: isDone ? "NewReplicaSetAvailable" : "ReplicaSetUpdated",
            message: `ReplicaSet "${current?.metadata.name}" ${isDone ? "has successfully progressed." : "is progressing."}`,
          } as Status,
        ),
      },
    }));
  };

  /** Keeps one pod at each place, and replaces those of older templates one after the other. */
  const keepPlaces = (
    owner: Dependent,
    places: readonly { readonly name?: string; readonly nodeName?: string }[],
    template: StoredObject,
    isInOrder: boolean,
  ) => {
    const { name } = owner.object.metadata;
    // Hashes the owner's own template and not the one passed in, to which keepOnNodes adds a
    // toleration. The revision thus depends only on the owner's specification.
    const hash = getHash(owner.object.spec.template);
    const revision = owner.collection === "apps/statefulsets" ? `${name}-${hash}` : hash;
    const isUpdated = ({ metadata }: StoredObject) =>
      metadata.labels?.["controller-revision-hash"] === revision;
    // Places of stateful sets are told apart by pod name, those of daemon sets by node.
    const isAt = (pod: StoredObject, place: (typeof places)[number]) =>
      place.name ? pod.metadata.name === place.name : pod.spec.nodeName === place.nodeName;
    const pods = getPods(owner.object);
    const active = pods.filter(isActive);

    for (const [index, place] of places.entries()) {
      // Looks through all pods and not only the active ones: a pod that has ended or is ending
      // still holds its place, and a new one is made only when it is gone.
      const pod = pods.find((one) => isAt(one, place));

      if (!pod) {
        createPod(owner, template, {
          ...place,
          labels: {
            "controller-revision-hash": revision,
            ...(place.name && {
              "apps.kubernetes.io/pod-index": String(index),
              "statefulset.kubernetes.io/pod-name": place.name,
            }),
          },
        });
      }

      // For ordered sets, a place whose pod is absent or not ready holds back those after it. The
      // first run for three places makes only "web-0"; "web-1" follows in a run that finds "web-0"
      // ready.
      if (isInOrder && !(pod && isReady(pod))) {
        break;
      }
    }

    // After scaling from 3 to 2, "web-2" matches no place and is removed. The same happens to a
    // daemon's pod whose node is no longer among the places.
    const superfluous = active.filter((pod) => !places.some((place) => isAt(pod, place)));
    const outdated = active.findLast((pod) => !isUpdated(pod));

    for (const pod of superfluous) {
      remove("/pods", pod);
    }

    // Replaces at most one outdated pod per run, and only while each place is filled and ready.
    // The removal itself breaks that condition, so the next one waits until the replacement, made
    // by a later run, is ready.
    if (
      outdated &&
      owner.object.spec.updateStrategy?.type !== "OnDelete" &&
      active.length === places.length &&
      active.every(isReady)
    ) {
      remove("/pods", outdated);
    }

    return {
      revision,
      all: active.length,
      ready: active.filter(isReady).length,
      updated: active.filter(isUpdated).length,
    };
  };

  const keepSet = (object: StoredObject) => {
    const { replicas, template, podManagementPolicy, volumeClaimTemplates = [] } = object.spec;
    const { name, namespace, generation } = object.metadata;
    const owner = { collection: "apps/statefulsets", object };
    const places = Array.from({ length: replicas }, (_, index) => ({ name: `${name}-${index}` }));

    // Makes the claims of all places first, even of those whose pods must still wait for their
    // turn. A template "data" and the place "web-0" give "data-web-0", and a claim that exists is
    // left as it is.
    for (const place of places) {
      for (const { metadata, spec } of volumeClaimTemplates) {
        const claim = `${metadata.name}-${place.name}`;

        if (!life.store.get("/persistentvolumeclaims", namespace, claim)) {
          // Claims outlive the set that they were made for.
          life.create("/persistentvolumeclaims", namespace, {
            metadata: { ...metadata, name: claim, labels: template.metadata?.labels },
            spec,
          });
        }
      }
    }

    const { revision, all, ready, updated } = keepPlaces(
      owner,
      places,
      template,
      podManagementPolicy !== "Parallel",
    );
    const { currentRevision = revision } = object.status;
    // The current revision moves on only when all replicas are updated. Until then currentReplicas
    // counts the pods still on the old one: 3 pods with 1 updated give 2.
    setStatus(owner.collection, object, {
      observedGeneration: generation,
      replicas: all,
      availableReplicas: ready,
      ...withoutZeros({ readyReplicas: ready, updatedReplicas: updated }),
      ...(currentRevision === revision
        ? { currentReplicas: updated }
        : withoutZeros({ currentReplicas: all - updated })),
      currentRevision: updated === replicas ? revision : currentRevision,
      updateRevision: revision,
      collisionCount: 0,
    });
  };

  const keepOnNodes = (object: StoredObject) => {
    // The added toleration lets daemon pods onto nodes that are closed to scheduling. It has to be
    // in the template for fitsNode and for the created pods alike.
    const tolerations = [
      ...(object.spec.template.spec.tolerations ?? []),
      { key: "node.kubernetes.io/unschedulable", operator: "Exists", effect: "NoSchedule" },
    ];
    const template = {
      ...object.spec.template,
      spec: { ...object.spec.template.spec, tolerations },
    };
    const places = life.store
      .list("/nodes")
      .filter((node) => fitsNode(template, node))
      .map(({ metadata }) => ({ nodeName: metadata.name }));
    // The order of nodes means nothing, so the missing pods are all created in one run.
    const { all, ready, updated } = keepPlaces(
      { collection: "apps/daemonsets", object },
      places,
      template,
      false,
    );
    setStatus("apps/daemonsets", object, {
      currentNumberScheduled: all,
      numberMisscheduled: 0,
      desiredNumberScheduled: places.length,
      numberReady: ready,
      ...withoutZeros({
        observedGeneration: object.metadata.generation,
        updatedNumberScheduled: updated,
        numberAvailable: ready,
        numberUnavailable: places.length - ready,
      }),
    });
  };

  const finish = (job: StoredObject) => {
    const { completions = 1, parallelism = 1, backoffLimit = 6, suspend, template } = job.spec;
    const { conditions, startTime = getNow() } = job.status;

    // A job that has ended is final: its pods, its counts and its completion time stay as they
    // were.
    if (conditions?.some(({ type }: Status) => ["Complete", "Failed"].includes(type))) {
      return;
    }

    const pods = getPods(job);
    const active = pods.filter(isActive);
    const [succeeded, failed] = ["Succeeded", "Failed"].map(
      (phase) => pods.filter(({ status }) => status.phase === phase).length,
    ) as [number, number];
    const isComplete = succeeded >= completions;
    // The limit itself is still allowed: with the default of 6, the seventh failed pod ends the
    // job.
    const hasFailed = failed > backoffLimit;
    // With 5 completions, a parallelism of 3 and 3 pods succeeded, only 2 more are wanted. A job
    // that is complete, failed or suspended wants 0, so the loop below removes its active pods.
    const wanted =
      isComplete || hasFailed || suspend ? 0 : Math.min(parallelism, completions - succeeded);

    for (let missing = wanted - active.length; missing > 0; missing -= 1) {
      createPod({ collection: "batch/jobs", object: job }, template);
    }

    for (const pod of active.slice(wanted)) {
      remove("/pods", pod);
    }

    const ended = {
      status: "True",
      lastProbeTime: getNow(),
      ...(isComplete
        ? { reason: "CompletionsReached", message: "Reached expected number of succeeded pods" }
        : {
            reason: "BackoffLimitExceeded",
            message: "Job has reached the specified backoff limit",
          }),
    };
    // While a job is suspended its startTime is left out and so dropped from the status; once
    // resumed, it gets a new one. When a job ends, it receives two conditions with the same
    // reason, and completion wins where both outcomes apply.
    setStatus("batch/jobs", job, {
      ...withoutZeros({ active: wanted, succeeded, failed }),
      ready: active.filter(isReady).length,
      terminating: 0,
      uncountedTerminatedPods: {},
      ...(!suspend && { startTime }),
      ...(isComplete && { completionTime: getNow() }),
      ...((isComplete || hasFailed) && {
        conditions: withConditions(
          conditions,
          { type: isComplete ? "SuccessCriteriaMet" : "FailureTarget", ...ended },
          { type: isComplete ? "Complete" : "Failed", ...ended },
        ),
      }),
    });
  };

  return {
    "apps/deployments": rollOut,
    "apps/replicasets": keepReplicas,
    "apps/statefulsets": keepSet,
    "apps/daemonsets": keepOnNodes,
    "batch/jobs": finish,
  };
};
