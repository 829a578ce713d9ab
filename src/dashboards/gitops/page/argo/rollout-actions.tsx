/*
 * Defines what a user can do with an Argo rollout and puts each action into the object menu. An
 * action is plain data: when it shows, what it asks, and which patches it sends. On a click the
 * menu item asks for confirmation if the action has one, then hands the rollout as the user saw it
 * to patchRolloutInjectable. That reads the rollout anew, checks that the action still fits, and
 * sends the patches in order. The outcome goes to a notification and to telemetry.
 */
import { isEqual } from "es-toolkit";
import { computed } from "mobx";
import type { ComponentType, ReactNode } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { type Rollout, rolloutsKindBunch } from "#kube/kinds/argo/rollout.ts";
import { getResourceDescriptor } from "#kube/stores/base-store.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import {
  ArrowForwardIcon,
  AutoRenewIcon,
  PlayCircleOutlineIcon,
  StopIcon,
} from "#ui/components/icons/named-icons.tsx";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { P } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";
import { argoTelemetryName } from "./telemetry.ts";

/** What is written to a rollout. Its status takes no changes but by a path of its own. */
type RolloutPatch = { readonly subResource?: "/status"; readonly data: object };

/**
 * The functions are called twice over: by the menu with the rollout on display, and before
 * patching with the one just read. They should therefore depend on their argument alone. A missing
 * isEnabled or isVisible counts as true.
 */
export type RolloutAction = {
  readonly id: string;
  readonly labelText: string;
  /** "Promoted" */
  readonly done: string;
  readonly orderNumber: number;
  readonly Icon: ComponentType<{ readonly $size?: TShirtSize }>;
  readonly isEnabled?: (rollout: Rollout) => boolean;
  readonly isVisible?: (rollout: Rollout) => boolean;
  /**
   * Without this the action runs straight from the click.
   */
  readonly confirmation?: {
    readonly labelOk: string;
    readonly message: (rollout: Rollout) => ReactNode;
  };
  /** What the user has decided on. Once that is another, the action is no longer what he wants. */
  readonly decidesOn?: (rollout: Rollout) => unknown;
  /**
   * Gets the rollout as just read from the cluster. An empty list means that there is nothing to
   * do, which is reported as a failure and not as a success.
   */
  readonly patchesFor: (rollout: Rollout) => readonly RolloutPatch[];
};

/**
 * Kubernetes ignores status changes sent to the main path of a kind with a status subresource, so
 * these patches name theirs.
 */
const toStatus = (status: object): RolloutPatch => ({ subResource: "/status", data: { status } });

/**
 * A rollout can be held by its spec, by conditions in its status, or by both at once.
 */
const isHeld = (rollout: Rollout) =>
  rollout.isPausedBySpec() || rollout.getPauseConditions().length > 0;

/** What ends the pause that a step has brought, or else the step itself. */
const getStatusToGoOn = (rollout: Rollout): readonly object[] => {
  // In a merge patch null removes the field. The step index is left alone here, so ending a pause
  // does not also skip a step.
  if (rollout.getPauseConditions().length > 0) {
    return [{ pauseConditions: null }];
  }

  // Without a pause the step itself is passed over: index 2 becomes 3, and a missing index counts
  // as 0 and becomes 1. With no steps left there is nothing to patch.
  return rollout.hasStepsRemaining()
    ? [{ currentStepIndex: (rollout.getCurrentStepIndex() ?? 0) + 1 }]
    : [];
};

export const rolloutActions: readonly RolloutAction[] = [
  {
    id: "promote",
    labelText: "Promote",
    done: "Promoted",
    orderNumber: 20,
    Icon: ArrowForwardIcon,
    // An aborted rollout offers "Retry" in place of this.
    isVisible: (rollout) => !rollout.isAborted(),
    // Either something holds the rollout, or an update is under way with steps still to pass.
    isEnabled: (rollout) =>
      isHeld(rollout) || (rollout.isUpdateInProgress() && rollout.hasStepsRemaining()),
    confirmation: {
      labelOk: "Promote",
      message: (rollout) => (
        <>
          Let the rollout <b>{rollout.getName()}</b> go on to its next step?
        </>
      ),
    },
    // Otherwise two who promote the same pause would skip a step, such as the analysis behind it.
    decidesOn: (rollout) => [
      rollout.getCurrentHash(),
      rollout.getCurrentStepIndex(),
      isHeld(rollout),
    ],
    // The two kinds of pause live in different places, so up to two patches result. A rollout
    // paused by its spec that also has a pause condition gets paused set to false on the main path
    // first, and then its conditions removed through the status.
    patchesFor: (rollout) => [
      ...(rollout.isPausedBySpec() ? [{ data: { spec: { paused: false } } }] : []),
      ...getStatusToGoOn(rollout).map(toStatus),
    ],
  },
  {
    id: "abort",
    labelText: "Abort",
    done: "Aborted",
    orderNumber: 21,
    Icon: StopIcon,
    isVisible: (rollout) => !rollout.isAborted(),
    isEnabled: (rollout) => rollout.isUpdateInProgress(),
    confirmation: {
      labelOk: "Abort",
      message: (rollout) => (
        <>
          Abort the rollout <b>{rollout.getName()}</b> and go back to its stable version?
        </>
      ),
    },
    // The hash stands for the version being rolled out. If another version has started while the
    // dialog was open, the abort would hit an update that the user has not seen. A step further
    // within the same version does not matter.
    decidesOn: (rollout) => rollout.getCurrentHash(),
    patchesFor: () => [toStatus({ abort: true })],
  },
  {
    id: "retry",
    labelText: "Retry",
    done: "Retried",
    orderNumber: 21,
    Icon: PlayCircleOutlineIcon,
    // The opposite of the condition for "Abort", so the two can share an order number without
    // showing together.
    isVisible: (rollout) => rollout.isAborted(),
    patchesFor: () => [toStatus({ abort: false })],
  },
  {
    id: "restart",
    labelText: "Restart",
    done: "Restarted",
    orderNumber: 22,
    Icon: AutoRenewIcon,
    confirmation: {
      labelOk: "Restart",
      message: (rollout) => (
        <>
          Restart the pods of the rollout <b>{rollout.getName()}</b>?
        </>
      ),
    },
    // In whole seconds, as Kubernetes writes times.
    patchesFor: () => [
      { data: { spec: { restartAt: new Date().toISOString().replace(/\.\d+/, "") } } },
    ],
  },
];

/** Does something with a rollout as it is now, and fails if that has changed nothing. */
export const patchRolloutInjectable = getInjectable({
  id: "patch-rollout",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const api = di.inject(rolloutsKindBunch.apiInjectionToken, clusterId);
    const getRollout = di.inject(rolloutsKindBunch.getResourceInjectionToken, clusterId);

    return async (rollout: Rollout, action: RolloutAction): Promise<Result<unknown>> => {
      const desc = getResourceDescriptor(rollout);
      // The rollout on display may lag behind the cluster, so the decision is made on a fresh
      // copy. If that cannot be read, nothing is sent.
      const current = await getRollout({ desc });

      if (!current.isOk) {
        return current;
      }

      const { isVisible = always, isEnabled = always, decidesOn = always, patchesFor } = action;
      // Compared by content, as decidesOn may return a new array on each call and identity would
      // never match. Say the user saw step 2 on hold and a colleague has promoted it since: step 3
      // differs from step 2, so no patch is sent. Actions without decidesOn get true on both sides
      // and pass.
      const isStillWanted =
        isVisible(current.value) &&
        isEnabled(current.value) &&
        isEqual(decidesOn(current.value), decidesOn(rollout));
      const patches = isStillWanted ? patchesFor(current.value) : [];

      if (patches.length === 0) {
        return result.error(new Error("it has changed in the meantime"));
      }

      // Kubernetes gives an object a new resource version when a write changes it, and keeps the
      // old one when it does not. That tells a patch that took effect from one that was accepted
      // without any.
      let version = current.value.getResourceVersion();

      // Sent one after another, stopping at the first failure. Patches that went through before it
      // stay in place, as nothing is rolled back.
      for (const { subResource = "", data } of patches) {
        const patched = await api.patchSubResource({
          desc,
          subResource,
          data,
          strategy: "merge",
        });

        if (!patched.isOk) {
          return patched;
        }

        const { metadata } = patched.value as Pick<Rollout, "metadata">;

        // Each answer is compared with the version before it. Starting from "100", a first patch
        // that gives "101" is fine, while a second that gives "101" again has changed nothing and
        // fails.
        if (metadata.resourceVersion === version) {
          return result.error(new Error("the cluster has changed nothing"));
        }

        version = metadata.resourceVersion ?? "";
      }

      return result.ok();
    };
  },
});

/**
 * Has to stand above the last statement, which builds the menu items while the module loads and
 * already needs this default.
 */
const always = () => true;

/**
 * Turns one action into an injectable of its own, with the action's id in the names of the
 * injectable, the menu item and the telemetry event. These ids must therefore be unique among the
 * actions.
 */
const getRolloutMenuItem = (action: RolloutAction) => {
  const { id, labelText, done, orderNumber, Icon, confirmation } = action;
  const { isEnabled = always, isVisible = always } = action;

  return getInjectable({
    id: `argo-rollouts-${id}-menu-item`,
    injectionToken: kubeObjectMenuItemInjectionToken,
    lifecycle: kubeObjectMenuItemLifecycle,
    instantiate: (di, { clusterId, itemFor }) => {
      const patchRollout = di.inject(patchRolloutInjectable, clusterId);
      const confirm = di.inject(confirmInjectionToken);
      const clusterName = di.inject(clusterDisplayNameInjectionToken, clusterId);
      const showSuccess = di.inject(showSuccessNotificationInjectionToken);
      const showError = di.inject(showErrorNotificationInjectionToken);
      const tellTelemetry = di.inject(tellTelemetryInjectionToken);

      // Reports how a click has ended: cancelled in the dialog, done, or failed.
      const tell = (outcome: "success" | "error" | "cancelled") =>
        tellTelemetry({
          name: argoTelemetryName,
          action: `rollout-${id}`,
          userInteraction: true,
          params: { origin: itemFor, outcome },
        });

      // Keeps the rollout that the dialog spoke of until after the answer, since patchRollout
      // needs it to notice what has changed while the user was deciding.
      const act = async (rollout: Rollout) => {
        const isWanted =
          !confirmation ||
          (await confirm({
            labelOk: confirmation.labelOk,
            message: () => <P>{confirmation.message(rollout)}</P>,
            place: { namespaces: [rollout.getNs()], clusterId, cluster: clusterName.get() },
          }));

        if (!isWanted) {
          tell("cancelled");

          return;
        }

        // Failures arrive as a result, including a rollout that has changed in the meantime, and
        // their text ends up in the notification.
        const outcome = await patchRollout(rollout, action);
        // What became of the last try takes the place of what became of the one before.
        const notice = `rollout ${id} ${clusterId} ${rollout.selfLink}`;

        if (outcome.isOk) {
          showSuccess(`${done} rollout ${rollout.getScopedName()}`, { id: notice });
          tell("success");
        } else {
          showError(
            `Failed to ${labelText.toLowerCase()} rollout ${rollout.getScopedName()}: ${formatUnknownError(outcome.error)}`,
            { id: notice, clusterId },
          );
          tell("error");
        }
      };

      // The menu also asks for objects of other kinds, which get an empty list and thus no item.
      // For a rollout the two conditions are computed values, so they can follow observable state
      // that they read.
      return (object) =>
        rolloutsKindBunch.isOfKind(object)
          ? {
              id: `argo-rollouts-${id}`,
              kind: "action",
              labelText,
              Icon,
              orderNumber,
              isEnabled: computed(() => isEnabled(object)),
              isVisible: computed(() => isVisible(object)),
              onClick: () => act(object),
            }
          : [];
    },
  });
};

export const rolloutMenuItems = getInjectableBunch(rolloutActions.map(getRolloutMenuItem));
