import { type ComponentType, createElement } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { type AnyToken, getInjectionToken2 } from "#core/container/injection-token.ts";
import {
  getInjectableForInstantiable,
  type Instantiable,
  isInstantiable,
} from "#core/container/instantiable.ts";
import { isOfKind, type OwnerReference } from "#kube/api/kube-object.ts";
import type {
  KubeResource,
  KubeResourceKind,
  KubernetesApiVersion,
} from "#kube/kind-registry/contracts.ts";

// Sections that features and extensions add to the details of the objects of a kind

export type DetailsPanelSectionProps = {
  readonly resource: KubeResource;
  readonly clusterId: string;
};

type IsVisible = (resource: KubeResource) => boolean | undefined;

export type DetailsPanelSection = {
  readonly id: string;
  /** With it, the section also shows on clusters that serve another version, unless that has one with the same id. */
  readonly apiVersion?: KubernetesApiVersion | undefined;
  readonly title: string;
  /** The properties stand at 0, the events at 40. A section without one comes last. */
  readonly orderNumber?: number | undefined;
  readonly Component: ComponentType<DetailsPanelSectionProps>;
  readonly isVisible?: IsVisible | undefined;
};

/** Contributions name their kind and version: `detailsPanelSectionInjectionToken.for(podKind).for(coreV1)` */
export const detailsPanelSectionInjectionToken = getInjectionToken2<() => DetailsPanelSection>({
  id: "details-panel-section",
  cardinality: "zero-or-many",
})((kind: KubeResourceKind) =>
  getInjectionToken2<() => DetailsPanelSection>({
    id: `details-panel-section-${kind}`,
    speciality: kind,
    cardinality: "zero-or-many",
  })((apiVersion: KubernetesApiVersion) =>
    getInjectionToken2<() => DetailsPanelSection>({
      id: `details-panel-section-${kind}-${apiVersion}`,
      speciality: apiVersion,
      cardinality: "zero-or-many",
    })(),
  ),
);

type SectionDeclaration<Consumptions extends readonly AnyToken[]> = Omit<
  DetailsPanelSection,
  "apiVersion" | "isVisible"
> & {
  readonly kind: KubeResourceKind;
  readonly apiVersion: KubernetesApiVersion;
  /** Written like an injectable where it needs something of the container. */
  readonly isVisible?: IsVisible | Instantiable<() => IsVisible, Consumptions> | undefined;
};

/**
 * Adds a section to the details of all objects of a kind:
 *
 *     export const backupSection = buildDetailsPanelSectionBunch({
 *       id: "backups",
 *       kind: persistentVolumeClaimKind,
 *       apiVersion: coreV1,
 *       title: "Backups",
 *       orderNumber: 50,
 *       Component: Backups,
 *     });
 */
export const buildDetailsPanelSectionBunch = <
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  kind,
  apiVersion,
  title,
  orderNumber,
  Component,
  isVisible,
}: SectionDeclaration<Consumptions>) => {
  const injectableId = `details-panel-section-${id}-${kind}-${apiVersion}`;
  const visibility = isInstantiable(isVisible)
    ? getInjectableForInstantiable<() => IsVisible>(
        `${injectableId}-is-visible`,
        isVisible as never,
      )
    : undefined;

  return getInjectableBunch({
    section: getInjectable2({
      id: injectableId,
      injectionToken: detailsPanelSectionInjectionToken.for(kind).for(apiVersion),
      instantiate: (di) => {
        const section = {
          id,
          apiVersion,
          title,
          orderNumber,
          Component,
          isVisible: visibility ? di.inject(visibility)() : (isVisible as IsVisible | undefined),
        };

        return () => section;
      },
    }),
    _private: getInjectableBunch({ visibility }),
  });
};

/**
 * The same for objects that another one owns. The component is also given the reference to their `owner`:
 *
 *     buildOwnedResourceDetailsPanelSectionBunch({ ownerKind: jobKind, ownerApiVersion: batchV1, … })
 */
export const buildOwnedResourceDetailsPanelSectionBunch = <
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  ownerKind,
  ownerApiVersion,
  Component,
  isVisible,
  ...section
}: Omit<SectionDeclaration<Consumptions>, "Component"> & {
  readonly ownerKind: KubeResourceKind;
  readonly ownerApiVersion: KubernetesApiVersion;
  readonly Component: ComponentType<DetailsPanelSectionProps & { readonly owner: OwnerReference }>;
}) => {
  const findOwner = ({ metadata }: KubeResource) =>
    metadata.ownerReferences?.find((owner) =>
      isOfKind(owner, [{ kind: ownerKind, apiVersion: ownerApiVersion }]),
    );

  const andIsOwned =
    (isVisibleIfOwned?: IsVisible): IsVisible =>
    (resource) =>
      findOwner(resource) !== undefined && (isVisibleIfOwned?.(resource) ?? true);

  return buildDetailsPanelSectionBunch<Consumptions>({
    ...section,
    Component: (props) => {
      const owner = findOwner(props.resource);

      return owner ? createElement(Component, { ...props, owner }) : null;
    },
    isVisible: isInstantiable(isVisible)
      ? {
          ...isVisible,
          instantiate: (di) => {
            const getIsVisible = isVisible.instantiate(di as never) as () => IsVisible;

            return () => andIsOwned(getIsVisible());
          },
        }
      : andIsOwned(isVisible as IsVisible | undefined),
  });
};
