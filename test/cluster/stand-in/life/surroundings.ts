/*
 * Keeps up what belongs to namespaces, claims, volumes, custom resource definitions and cron jobs.
 * Each reconciler takes the present object, compares it with the store where that matters, and
 * writes what follows. Claims and volumes work as a pair: `provide` creates a volume that names
 * its claim by uid, and `release` lets it go when that claim is no longer there. `start` depends
 * on the clock as well, and so has to be called regularly.
 */
import { Cron } from "croner";
import { getNow } from "../objects.ts";
import type { StoredObject } from "../store.ts";
import { type Life, type Status, withConditions } from "./life.ts";
import type { Reconcile } from "./workloads.ts";

const standardClass = "storageclass.kubernetes.io/is-default-class";

/**
 * The reconcilers of what else a cluster does by itself: volumes for claims, accounts in namespaces, jobs by the clock.
 */
export const createSurroundings = (life: Life): Readonly<Record<string, Reconcile>> => {
  const { store, change, create, report } = life;

  const furnish = ({ metadata }: StoredObject) => {
    // The name of the namespace object is the namespace in which its contents lie.
    const has = (collection: string, name: string) => store.get(collection, metadata.name, name);

    if (metadata.deletionTimestamp) {
      return;
    }

    // Account and config map are checked one by one. As a deletion in a namespace leads to another
    // look at it, either comes back after it was deleted.
    if (!has("/serviceaccounts", "default")) {
      create("/serviceaccounts", metadata.name, { metadata: { name: "default" } });
    }

    if (!has("/configmaps", "kube-root-ca.crt")) {
      create("/configmaps", metadata.name, {
        metadata: { name: "kube-root-ca.crt" },
        data: { "ca.crt": life.certificate },
      });
    }
  };

  const provide = (claim: StoredObject) => {
    const { name, namespace, uid } = claim.metadata;
    const { storageClassName, volumeName, accessModes, resources, volumeMode } = claim.spec;
    // A claim that names no class gets the one whose annotation marks it as the default. If none
    // is found, the claim stays as it is.
    const storageClass = store
      .list("storage.k8s.io/storageclasses")
      .find(({ metadata }) =>
        storageClassName === undefined
          ? metadata.annotations?.[standardClass] === "true"
          : metadata.name === storageClassName,
      );

    // `volumeName` marks a claim that has its volume. The change of the claim below leads back
    // here, and without this test it would ask for a volume again.
    if (volumeName || claim.metadata.deletionTimestamp || !storageClass) {
      return;
    }

    // Comes first, because the claim needs the name of the volume. The uid makes that name unique,
    // even for a later claim with the same name, and `claimRef` keeps it for `release`.
    const volume = create("/persistentvolumes", undefined, {
      metadata: { name: `pvc-${uid}` },
      spec: {
        accessModes,
        capacity: { storage: resources.requests.storage },
        claimRef: { apiVersion: "v1", kind: "PersistentVolumeClaim", name, namespace, uid },
        hostPath: { path: `/volumes/pvc-${uid}` },
        persistentVolumeReclaimPolicy: storageClass.reclaimPolicy,
        storageClassName: storageClass.metadata.name,
        volumeMode,
      },
    });
    change("/persistentvolumes", volume, (current) => ({ ...current, status: { phase: "Bound" } }));
    // Also writes down the class that was chosen, which a claim relying on the default did not
    // name.
    change("/persistentvolumeclaims", claim, (current) => ({
      ...current,
      spec: {
        ...current.spec,
        storageClassName: storageClass.metadata.name,
        volumeName: volume.metadata.name,
      },
      status: { phase: "Bound", accessModes, capacity: volume.spec.capacity },
    }));
    report(
      { collection: "/persistentvolumeclaims", object: claim },
      {
        reason: "ProvisioningSucceeded",
        message: `Successfully provisioned volume ${volume.metadata.name} using ${storageClass.provisioner}`,
        component: "persistentvolume-controller",
      },
    );
  };

  // A claim takes its volume along, unless that is to be kept.
  const release = (volume: StoredObject) => {
    const { claimRef, persistentVolumeReclaimPolicy } = volume.spec;
    const claim =
      claimRef && store.get("/persistentvolumeclaims", claimRef.namespace, claimRef.name);

    // A volume that nobody claimed is left alone. A claim of the same name with another uid is a
    // different one, so the volume counts as released.
    if (!claimRef || claim?.metadata.uid === claimRef.uid) {
      return;
    }

    // With any policy other than "Delete" the volume stays and is only marked.
    if (persistentVolumeReclaimPolicy === "Delete") {
      life.remove("/persistentvolumes", volume);
    } else {
      change("/persistentvolumes", volume, (current) => ({
        ...current,
        status: { phase: "Released" },
      }));
    }
  };

  const establish = (definition: StoredObject) => {
    const { names, versions } = definition.spec;
    // Names are accepted without a comparison with other definitions. Of versions "v1" with
    // `storage` and "v1beta1" without, only "v1" is listed as stored.
    change("apiextensions.k8s.io/customresourcedefinitions", definition, (current) => ({
      ...current,
      status: {
        acceptedNames: names,
        storedVersions: versions
          .filter(({ storage }: Status) => storage)
          .map(({ name }: Status) => name),
        conditions: withConditions(
          current.status?.conditions ?? undefined,
          { type: "NamesAccepted", status: "True", reason: "NoConflicts" },
          { type: "Established", status: "True", reason: "InitialNamesAccepted" },
        ),
      },
    }));
  };

  const start = (cronJob: StoredObject) => {
    const { schedule, timeZone, suspend, jobTemplate } = cronJob.spec;
    const { creationTimestamp, name, namespace } = cronJob.metadata;
    // Read before a job is created below, so a new job is not among the active ones yet. Its own
    // change leads back to this cron job, which then lists it.
    const jobs = life.getDependents(cronJob, "batch/jobs").map(({ object }) => object);
    // A cron job that has not run yet counts from its creation, so times before that start
    // nothing.
    const { lastScheduleTime = creationTimestamp } = cronJob.status;
    // Only the latest time that has passed is considered. For an hourly schedule that last ran at
    // 10:00, a call at 12:30 finds 12:00 and starts one job; 11:00 is skipped. Without any earlier
    // run `due` is undefined.
    const [due] = new Cron(schedule, { timezone: timeZone ?? "UTC" }).previousRuns(1);
    const isDue = !suspend && due && due.getTime() > Date.parse(lastScheduleTime);

    if (isDue) {
      // The name ends in the due time in minutes since the epoch, so 1,800,000 milliseconds give
      // 30, and each due time has a name of its own.
      life.createFor({ collection: "batch/cronjobs", object: cronJob }, "batch/jobs", {
        metadata: {
          ...jobTemplate.metadata,
          name: `${name}-${due.getTime() / 60_000}`,
        },
        spec: jobTemplate.spec,
      });
    }

    const succeeded = jobs.filter(({ status }) => status.completionTime);
    const active = jobs.filter(({ status }) => !status.conditions);
    // Whatever has conditions, so failed jobs are among them as well as completed ones.
    const finished = jobs.filter((job) => !active.includes(job));
    const { successfulJobsHistoryLimit = 3 } = cronJob.spec;

    // With the default of 3 and five finished jobs, the first two go. With three or fewer the
    // slice is empty.
    for (const job of finished.slice(0, -successfulJobsHistoryLimit)) {
      life.remove("batch/jobs", job, { propagationPolicy: "Background" });
    }

    // Builds the status anew, so `active` disappears once no job runs. `lastScheduleTime` takes
    // the due time rather than the present, cut to seconds, and keeps the same due time from
    // starting a second job on the next call.
    change("batch/cronjobs", cronJob, (current) => ({
      ...current,
      status: {
        ...(active.length > 0 && {
          active: active.map(({ metadata }) => ({
            apiVersion: "batch/v1",
            kind: "Job",
            name: metadata.name,
            namespace,
            uid: metadata.uid,
          })),
        }),
        ...((isDue || current.status.lastScheduleTime) && {
          lastScheduleTime: isDue ? `${due.toISOString().slice(0, 19)}Z` : lastScheduleTime,
        }),
        ...(succeeded.length > 0 && {
          lastSuccessfulTime: succeeded.at(-1)?.status.completionTime ?? getNow(),
        }),
      },
    }));
  };

  return {
    "/namespaces": furnish,
    "/persistentvolumeclaims": provide,
    "/persistentvolumes": release,
    "apiextensions.k8s.io/customresourcedefinitions": establish,
    "batch/cronjobs": start,
  };
};
