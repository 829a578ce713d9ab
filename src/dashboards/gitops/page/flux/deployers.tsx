/*
 * Defines the lists and the details of the two Flux kinds that deploy things, Kustomizations and
 * Helm releases. The list views add their own columns to a kind, each given as title, width and
 * getter, and the details are put together from sections.
 */
import {
  helmReleasesKindBunch,
  type Kustomization,
  kustomizationsKindBunch,
} from "#kube/kinds/flux/deployers.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { FluxReconcilerDetails } from "./detail-sections.tsx";
import { getFluxDetails, getFluxView, sourceColumn } from "./kind-views.tsx";
import { LinkedObjects } from "./linked-objects.tsx";

export const kustomizationsBunch = getFluxView(kustomizationsKindBunch, [
  sourceColumn,
  ["Path", 130, (kustomization) => kustomization.getPath()],
  ["Revision", 130, (kustomization) => kustomization.getLastAppliedRevision()],
]);

/** The objects that a Kustomization has made. */
const Inventory = ({ object, ...tab }: DetailsProps<Kustomization>) => (
  <LinkedObjects {...tab} objects={object.getInventory()} emptyText="No objects" />
);

/**
 * Shared by the details of both kinds. Its order number is lower than the 20 of the inventory,
 * which only Kustomizations have.
 */
const deployment = {
  title: "Reconciliation",
  orderNumber: 10,
  Component: FluxReconcilerDetails,
};

export const kustomizationDetails = getFluxDetails(kustomizationsKindBunch, {
  sections: [deployment, { title: "Inventory", orderNumber: 20, Component: Inventory }],
});

/**
 * A release that names no chart of its own shows the name of its source in that column instead.
 */
export const helmReleasesBunch = getFluxView(
  helmReleasesKindBunch,
  [
    ["Chart", 120, (release) => release.getChartName() ?? release.getSourceRef()?.name],
    ["Version", 90, (release) => release.getDeployedChartVersion()],
    sourceColumn,
  ],
  // Those of Helm itself have a list as well.
  "flux-helm-releases",
);

export const helmReleaseDetails = getFluxDetails(helmReleasesKindBunch, {
  sections: [deployment],
});
