/*
 * Finds the jobs that an object owns, such as a cron job, along with how many of those are
 * unfinished and which pods belong to them. All three indexes take the same names and read the job
 * store, the last one the pod store too. The tokens exported beside each index are how other code
 * injects it.
 */
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { getItemsByOwnerId } from "#kube/stores/store-index.ts";
import { declareIndex } from "../declare-index.ts";
import { jobStoreInjectionToken } from "./job.ts";

/** By its uid, and the namespace that it is in. */
const owner = ["ownerId", "namespace"] as const;

export const ownedJobs = declareIndex({
  id: "owned-jobs",
  names: owner,
  stores: [jobStoreInjectionToken],
  find: ([jobs], { ownerId }) => getItemsByOwnerId(jobs, ownerId),
});

export const ownedJobsInjectionToken = ownedJobs.injectionToken;
export const ownedJobsForInjectionToken = ownedJobs.forInjectionToken;

/** How many of them still run. */
export const activeOwnedJobs = declareIndex({
  id: "active-owned-jobs",
  names: owner,
  stores: [jobStoreInjectionToken],
  // A job without a condition counts as running, so a finished or failed one drops out as soon as
  // it has one.
  find: ([jobs], { ownerId }) =>
    getItemsByOwnerId(jobs, ownerId).filter((job) => !job.getCondition()).length,
});

export const activeOwnedJobsInjectionToken = activeOwnedJobs.injectionToken;
export const activeOwnedJobsForInjectionToken = activeOwnedJobs.forInjectionToken;

/**
 * Goes down two levels of ownership: the owner's uid leads to jobs, and each job's uid leads to
 * its pods. An owner without jobs gets an empty list.
 */
export const podsOwnedByOwnedJobs = declareIndex({
  id: "pods-owned-by-owned-jobs",
  names: owner,
  stores: [jobStoreInjectionToken, podStoreInjectionToken],
  find: ([jobs, pods], { ownerId }) =>
    getItemsByOwnerId(jobs, ownerId).flatMap((job) => getItemsByOwnerId(pods, job.getId())),
});

export const podsOwnedByOwnedJobsInjectionToken = podsOwnedByOwnedJobs.injectionToken;
export const podsOwnedByOwnedJobsForInjectionToken = podsOwnedByOwnedJobs.forInjectionToken;
