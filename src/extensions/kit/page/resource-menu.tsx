/*
 * Lets extensions add rows to the menu of a Kubernetes resource and show the button that opens it.
 * The menu carries the cluster id and the object, and each row turns these into a plain target
 * before a component of an extension gets them. The button goes the other way, from a self link
 * through the store to the object.
 */
import { observer } from "mobx-react";
import { type ComponentProps, type ComponentType, useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import { useCurrentStores } from "#resources/lists/page/cluster-page.tsx";
import { kubeObjectMenuKind } from "#resources/object-menu/contracts.ts";
import { MoreButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  dropDownMenu,
  getDropDownMenuItemsInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";

// The menu of a resource as extensions see it: they know the resource by its names, not by its object

export const kubeResourceMenuKind = kubeObjectMenuKind;

/** Between these stands what the application offers. */
export const kubeResourceMenuOrderNumbers = { sectionStart: 0, sectionEnd: 1_000 } as const;

export type KubeResourceMenuTarget = {
  readonly clusterId: string;
  readonly selfLink: string;
  readonly kind: string;
  readonly apiVersion: string;
  readonly name: string;
  /**
   * Undefined for a resource that lies in no namespace, such as a node.
   */
  readonly namespace?: string | undefined;
};

const toTarget = (clusterId: string, object: KubeObject): KubeResourceMenuTarget => ({
  clusterId,
  selfLink: object.selfLink,
  kind: object.kind,
  apiVersion: object.apiVersion,
  name: object.getName(),
  namespace: object.getNs(),
});

/** Adds a row to the menus of resources: of all, or of those of a kind. */
export const getKubeResourceMenuItemInjectableBunch = ({
  id,
  appliesToKind,
  orderNumber,
  isVisible,
  Component,
}: {
  readonly id: string;
  /**
   * Compared exactly, case included, as in "Pod". The API version is not looked at, so kinds of
   * the same name in different groups all match.
   */
  readonly appliesToKind?: string;
  readonly orderNumber?: number;
  /**
   * A function is called with the target, and is not itself taken for a reactive value.
   */
  readonly isVisible?:
    | MaybeReactive<boolean>
    | ((target: KubeResourceMenuTarget) => MaybeReactive<boolean>);
  readonly Component: ComponentType<{ readonly data: KubeResourceMenuTarget }>;
}) =>
  getDropDownMenuItemsInjectableBunch({
    id,
    kind: kubeObjectMenuKind,
    instantiate:
      () =>
      ({ clusterId, object }) => {
        // An empty list leaves the row out of this menu, while the item stays registered for other
        // resources.
        if (appliesToKind !== undefined && appliesToKind !== object.kind) {
          return [];
        }

        const target = toTarget(clusterId, object);

        return {
          id,
          orderNumber,
          isVisible: isFunction(isVisible) ? isVisible(target) : isVisible,
          Component,
          componentProps: { data: target },
        };
      },
  });

type MenuProps = Omit<ComponentProps<typeof MoreButton>, "$dropDownMenu"> & {
  readonly target: Pick<KubeResourceMenuTarget, "clusterId" | "selfLink">;
};

/** Opens the menu of a resource, once that is found in its cluster. */
export const KubeResourceMenu = observer(
  ({ target: { clusterId, selfLink }, ...props }: MenuProps) => {
    const store = useInject(apiManagerInjectionToken, { clusterId }).getStore(selfLink);
    // Hooks have to run at every render, so a missing store gives an empty list instead of
    // skipping the call. The memo keeps the same array for as long as the store is the same.
    useCurrentStores(
      clusterId,
      useMemo(() => (store ? [store] : []), [store]),
    );
    const object = store?.getByPath(selfLink);

    // The given props are spread first, so the menu set here wins over one that slips past the
    // types.
    return object ? (
      <MoreButton
        {...props}
        $dropDownMenu={dropDownMenu(kubeObjectMenuKind, {
          position: "bottom span-left",
          data: { clusterId, object },
        })}
      />
    ) : null;
  },
);
