/*
 * Decides which Argo objects need attention and builds the table row that says why. Each kind has
 * its own function that returns the trouble or undefined, `getTrouble` picks it by class, and
 * `toRow` adds the identity of the object. Rows are cached by object, so callers that ask about
 * the same object share one row.
 */
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { ArgoNeedsAttentionRow } from "#dashboards/gitops/contracts.ts";
import { Application, ApplicationSet, type ManagedResource } from "#kube/kinds/argo/argo-cd.ts";
import type { Rollout } from "#kube/kinds/argo/rollout.ts";
import type { ArgoObject } from "./argo-objects.ts";

type Trouble = Pick<ArgoNeedsAttentionRow, "sync" | "health" | "message"> & {
  /** Since when. */
  readonly timestamp?: string | undefined;
};

/**
 * "Progressing" is absent on purpose of the check below: an application that is synced and still
 * progressing gets no row.
 */
const troubledHealth = ["Degraded", "Missing", "Unknown", "Suspended"];

const hasFailed = (phase: string | undefined) => ["Failed", "Error"].includes(phase ?? "");

const formatResources = (resources: readonly ManagedResource[]) =>
  resources.map(({ kind, name }) => `${kind} ${name}`).join(", ");

const getApplicationTrouble = (application: Application): Trouble | undefined => {
  // A missing status becomes an empty string, which is in neither list, so an application that has
  // reported nothing yet counts as untroubled.
  const sync = application.getSyncStatus() ?? "";
  const health = application.getHealthStatus() ?? "";

  const isTroubled = troubledHealth.includes(health);

  if (!["OutOfSync", "Unknown"].includes(sync) && !isTroubled) {
    return undefined;
  }

  const operation = application.getOperationState();
  const condition = application.getConditions().find(({ type }) => type.endsWith("Error"));
  const resources = application.getManagedResources();
  const differing = resources.filter(({ syncStatus }) => syncStatus === "OutOfSync");
  // Resources that share the application's own health are taken as its cause. The message uses
  // them only if that health is a troubled one.
  const ailing = resources.filter(({ healthStatus }) => healthStatus === health);

  // The first text that is not empty wins: the health message, then that of a failed operation,
  // then that of an error condition. Only without these is one put together from the resources,
  // such as "Degraded: Deployment web · Differs from its source: Service web". It can end up empty
  // if no resource stands out.
  return {
    sync,
    health,
    message:
      application.getHealthMessage() ||
      (hasFailed(operation?.phase) && operation?.message) ||
      condition?.message ||
      [
        isTroubled && ailing.length > 0 && `${health}: ${formatResources(ailing)}`,
        differing.length > 0 && `Differs from its source: ${formatResources(differing)}`,
      ]
        .filter(Boolean)
        .join(" · "),
    timestamp: condition?.lastTransitionTime ?? application.getReconciledAt(),
  };
};

const getApplicationSetTrouble = (applicationSet: ApplicationSet): Trouble | undefined => {
  // The status of a Kubernetes condition is text, hence the comparison with "True". A condition
  // that is present with "False" means no error.
  const error = applicationSet.getConditionByType("ErrorOccurred");

  return error?.status === "True"
    ? {
        sync: "",
        health: "Degraded",
        message: error.message ?? "",
        timestamp: error.lastTransitionTime,
      }
    : undefined;
};

/**
 * A paused rollout counts as trouble too, as it waits to be resumed. Its first pause condition
 * supplies the reason and the start where the rollout has no message or time of abortion.
 */
const getRolloutTrouble = (rollout: Rollout): Trouble | undefined => {
  const health = rollout.getPhase();
  const [pause] = rollout.getPauseConditions();

  return ["Degraded", "Paused"].includes(health)
    ? {
        sync: "",
        health,
        message: rollout.getMessage() ?? pause?.reason ?? "",
        timestamp: rollout.getAbortedAt() ?? pause?.startTime,
      }
    : undefined;
};

const getTrouble = (object: ArgoObject) => {
  if (object instanceof Application) {
    return getApplicationTrouble(object);
  }

  return object instanceof ApplicationSet
    ? getApplicationSetTrouble(object)
    : getRolloutTrouble(object);
};

/**
 * The timestamp follows the spread so that it replaces an undefined one: without a better time,
 * the age counts from the creation of the object.
 */
const toRow = (object: ArgoObject): ArgoNeedsAttentionRow | undefined => {
  const trouble = getTrouble(object);

  return (
    trouble && {
      ...trouble,
      timestamp: trouble.timestamp ?? object.metadata.creationTimestamp,
      id: object.selfLink,
      kind: object.kind,
      name: object.getName(),
      namespace: object.getNs() ?? "",
      selfLink: object.selfLink,
    }
  );
};

/**
 * The value is wrapped so that "needs no attention" is remembered as well, instead of looking like
 * a missing entry. The weak keys let rows go together with their objects. A row is worked out
 * once, so changes show only when they arrive as a new object.
 */
const known = new WeakMap<ArgoObject, { readonly row: ArgoNeedsAttentionRow | undefined }>();

/** The row of an object that needs attention. It is the same one as long as the object is. */
export const getAttentionRow = (object: ArgoObject): ArgoNeedsAttentionRow | undefined =>
  getOrInsertWith(known, object, () => ({ row: toRow(object) })).row;
