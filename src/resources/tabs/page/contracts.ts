import type { ComponentType } from "react";
import { getEntityMenuItemInjectableBunch } from "#catalog/navigator/page/rows/contracts.ts";
import {
  kubernetesGenericCrdResourceDescriptorKind,
  kubernetesResourceDescriptorKind,
} from "#kube/clusters/entities/contracts.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";

type MenuItem = {
  readonly id: string;
  readonly orderNumber: number;
  readonly Component: ComponentType<{ readonly entity: Entity }>;
};

const getBuilder = (kind: string) => (item: MenuItem) =>
  getEntityMenuItemInjectableBunch({ ...item, appliesTo: { apiVersion: entityApiVersion, kind } });

/** Adds a row to the menu that a page of a cluster has in the navigator. */
export const getKubernetesResourceMenuItemInjectableBunch = getBuilder(
  kubernetesResourceDescriptorKind,
);

/** The same for the pages of custom resources. */
export const getKubernetesGenericCrdResourceMenuItemInjectableBunch = getBuilder(
  kubernetesGenericCrdResourceDescriptorKind,
);
