/*
 * Builds the list and the details page of vertical pod autoscalers from one kind bunch, so both
 * describe the same kind. The list part yields a bunch whose table id, kind and column token are
 * exported again under names of their own. The details part is declarative: rows and sections are
 * functions of the object, and a section has a visibility test beside its component. Both sections
 * turn resource maps into lines with the same small helper.
 */
import { startCase } from "es-toolkit";
import {
  type VerticalPodAutoscaler,
  verticalPodAutoscalerKindBunch,
} from "#kube/kinds/vertical-pod-autoscaler/vertical-pod-autoscaler.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions, toLines, toReference } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { DrawerItem, DrawerSubTitle } from "#ui/components/drawer/rows.tsx";

/**
 * The order of the spread matters in the target: "apps/v1" is a default that the reference's own
 * apiVersion replaces, while the namespace comes last, so it is that of the autoscaler, whatever
 * the reference holds. Without a targetRef the function gives undefined instead of a half-filled
 * reference.
 */
export const verticalPodAutoscalerBunch = getKindList(verticalPodAutoscalerKindBunch, {
  columns: [
    getReferenceColumn(
      "Target",
      200,
      ({ spec: { targetRef }, metadata: { namespace } }: VerticalPodAutoscaler) =>
        targetRef && { apiVersion: "apps/v1", ...targetRef, namespace },
    ),
    ["Mode", 100, (autoscaler) => autoscaler.getMode()],
    ["Status", 220, (autoscaler) => autoscaler.getReadyConditions().map(({ type }) => type)],
  ],
});

/**
 * The same kind goes out under two names, so whatever is registered for one of them also holds for
 * the other.
 */
export const {
  kind: verticalPodAutoscalerTableId,
  kind: verticalPodAutoscalersTableKind,
  columnInjectionToken: verticalPodAutoscalerColumnInjectionToken,
} = verticalPodAutoscalerBunch;

type Quantities = Readonly<Record<string, string>>;

/**
 * One line for each entry, in the order of the object's keys: { cpu: "250m", memory: "1Gi" }
 * becomes "Cpu: 250m" and "Memory: 1Gi". The quantity stays as the cluster wrote it, without
 * conversion. An empty map gives no lines.
 */
const toQuantities = (quantities: Quantities) =>
  toLines(
    Object.entries(quantities).map(([resource, quantity]) => `${startCase(resource)}: ${quantity}`),
  );

export const verticalPodAutoscalerDetailsInjectable = getKindDetails(
  verticalPodAutoscalerKindBunch,
  {
    firstRows: [["Update Mode", ({ object }) => object.getMode()]],
    rows: [
      [
        "Reference",
        ({ object, ...tab }) =>
          toReference({ ...object.spec.targetRef, namespace: object.getNs() }, tab),
      ],
      ["Conditions", ({ object }) => toConditions(object.getConditions())],
    ],
    sections: [
      {
        title: "Recommendations",
        orderNumber: 10,
        // A missing status, a missing recommendation and an empty list all come out as false, so
        // no title stands above an empty section.
        isVisible: ({ status }) =>
          Boolean(status?.recommendation?.containerRecommendations?.length),
        // The container's name is the React key, so it has to be unique within the list. A bound
        // that is absent becomes an empty map, which keeps its row in place.
        Component: ({ object }) =>
          object.status?.recommendation?.containerRecommendations?.map((recommended) => (
            <div key={recommended.containerName}>
              <DrawerSubTitle>{recommended.containerName}</DrawerSubTitle>
              <DrawerItem name="Lower Bound">
                {toQuantities(recommended.lowerBound ?? {})}
              </DrawerItem>
              <DrawerItem name="Target">{toQuantities(recommended.target ?? {})}</DrawerItem>
              <DrawerItem name="Upper Bound">
                {toQuantities(recommended.upperBound ?? {})}
              </DrawerItem>
            </div>
          )),
      },
      {
        title: "Container Policies",
        orderNumber: 20,
        isVisible: ({ spec }) => Boolean(spec.resourcePolicy?.containerPolicies?.length),
        // Unset fields show the defaults that Kubernetes applies to them, such as "Auto" for the
        // mode. An empty list of controlledResources joins to an empty text, which is why that row
        // falls back with || where the others use ??. The two allowed limits have no default, so
        // their rows are left out when unset.
        Component: ({ object }) =>
          object.spec.resourcePolicy?.containerPolicies?.map((policy) => (
            <div key={policy.containerName}>
              <DrawerSubTitle>
                Container Policy for {policy.containerName ?? "<unknown>"}
              </DrawerSubTitle>
              <DrawerItem name="mode">{policy.mode ?? "Auto"}</DrawerItem>
              {policy.minAllowed && (
                <DrawerItem name="minAllowed">{toQuantities(policy.minAllowed)}</DrawerItem>
              )}
              {policy.maxAllowed && (
                <DrawerItem name="maxAllowed">{toQuantities(policy.maxAllowed)}</DrawerItem>
              )}
              <DrawerItem name="controlledResources">
                {policy.controlledResources?.join(", ") || "cpu, memory"}
              </DrawerItem>
              <DrawerItem name="controlledValues">
                {policy.controlledValues ?? "RequestsAndLimits"}
              </DrawerItem>
            </div>
          )),
      },
    ],
  },
);
