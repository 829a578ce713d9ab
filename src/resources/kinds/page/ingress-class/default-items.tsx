/*
 * Adds a menu item to ingress classes that makes one the default or takes that role away, once the
 * user confirms. Setting takes two steps: the classes that are default now are listed and unset,
 * then the chosen one is set. Each step passes on a `Result`, so a failed one stops the steps
 * after it and becomes the outcome of the confirmed action.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  type IngressClass,
  isIngressClass,
  listIngressClassesInjectionToken,
  setIngressClassAsDefaultInjectionToken,
  unsetIngressClassAsDefaultInjectionToken,
} from "#kube/kinds/ingress-class/ingress-class.ts";
import { runConfirmedActionInjectionToken } from "#resources/confirmed-actions/contracts.ts";
import {
  type KubeObjectMenuItem,
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { StarIcon, StarOutlineIcon } from "#ui/components/icons/named-icons.tsx";

/** A cluster is to have one default at most. */
export const unsetPreviousDefaultClassesInjectable = getInjectable({
  id: "unset-previous-default-classes",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const listClasses = di.inject(listIngressClassesInjectionToken, clusterId);
    const unset = di.inject(unsetIngressClassAsDefaultInjectionToken, clusterId);

    const unsetAll = async (): Promise<Result<unknown>> => {
      const listed = await listClasses();

      if (!listed.isOk) {
        return listed;
      }

      const defaults = (listed.value ?? []).filter(({ isDefault }) => isDefault);
      // The calls run side by side, so one failed result does not keep the other classes from
      // being unset. The first failure in list order is returned; without any defaults there is
      // nothing to call and the outcome is ok.
      const outcomes = await Promise.all(
        defaults.map((each) => unset(each.getName(), each.metadata.uid)),
      );

      return outcomes.find(({ isOk }) => !isOk) ?? result.ok();
    };

    return async () => {
      const outcome = await unsetAll();

      // Failures of listing and of unsetting get the same message, with the original error kept as
      // the cause.
      return outcome.isOk
        ? outcome
        : result.error(
            new Error("Failed to clear previous default IngressClass", { cause: outcome.error }),
          );
    };
  },
});

export const defaultIngressClassMenuItemInjectable = getInjectable({
  id: "default-ingress-class-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, { clusterId }) => {
    const unsetPrevious = di.inject(unsetPreviousDefaultClassesInjectable, clusterId);
    const set = di.inject(setIngressClassAsDefaultInjectionToken, clusterId);
    const unset = di.inject(unsetIngressClassAsDefaultInjectionToken, clusterId);
    const runConfirmedAction = di.inject(runConfirmedActionInjectionToken);

    const getItem = (
      verb: "set" | "unset",
      ingressClass: IngressClass,
      run: (name: string, uid: string) => Promise<Result<unknown>>,
    ): KubeObjectMenuItem => {
      const name = ingressClass.getName();
      const labelText = verb === "set" ? "Set as default" : "Unset as default";

      return {
        id: `${verb}-as-default`,
        kind: "action",
        labelText,
        Icon: verb === "set" ? StarIcon : StarOutlineIcon,
        orderNumber: 0,
        onClick: () =>
          runConfirmedAction({
            clusterId,
            object: ingressClass,
            labelOk: labelText,
            question: () => (
              <>
                Are you sure you want to {verb} <b>{name}</b> as the default IngressClass?
              </>
            ),
            // The uid goes along with the name, so the call names this very object and not just
            // whichever bears the name.
            run: () => run(name, ingressClass.metadata.uid),
            failure: { action: verb, name, ending: " as default IngressClass:" },
          }),
      };
    };

    // Clears first and sets only if that went well. Otherwise the new default would come on top of
    // an old one.
    const setOnly = async (name: string, uid: string) => {
      const cleared = await unsetPrevious();

      return cleared.isOk ? set(name, uid) : cleared;
    };

    // Objects of other kinds get no item. The default class offers unsetting, which leaves the
    // other classes alone; the rest offer setting, which goes through `setOnly`.
    return (object) => {
      if (!isIngressClass(object)) {
        return [];
      }

      return object.isDefault ? getItem("unset", object, unset) : getItem("set", object, setOnly);
    };
  },
});
