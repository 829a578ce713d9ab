/*
 * Defines the rows that do not depend on an object's kind, from its creation to its finalizers.
 * Each row computes its content from the object when drawn, and the numbers from 10 to 65 set its
 * place, with gaps left for others. Links to other objects also need the tab, which is why those
 * rows pass on the remaining props.
 */
import { omit } from "es-toolkit";
import { stringifyLabels } from "#kube/api/kube-object.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DrawerItemLabels } from "#ui/components/drawer/rows.tsx";
import { type DetailsRow, toRow } from "./kind-details.tsx";
import { LocalRefLinkButton } from "./links.tsx";
import { KubeResourceTimestamp } from "./texts.tsx";

/** The whole object once more, with the values of secrets in the clear. */
const lastAppliedConfiguration = "kubectl.kubernetes.io/last-applied-configuration";

/**
 * For rows that show a list of texts as labels; `getLabels` runs at each drawing. The name serves
 * as the id too, so it has to differ from those of other rows.
 */
const getLabelsRow = (
  name: string,
  orderNumber: number,
  getLabels: (object: DetailsProps["object"]) => readonly string[],
): DetailsRow => ({
  id: name,
  orderNumber,
  Component: ({ object }) => <DrawerItemLabels name={name} labels={getLabels(object)} />,
});

/** The rows that the details of every object show. */
export const commonRows: readonly DetailsRow[] = [
  toRow(
    [
      "Created",
      ({ object: { metadata } }) =>
        metadata.creationTimestamp && (
          <KubeResourceTimestamp timestamp={metadata.creationTimestamp} />
        ),
    ],
    10,
  ),
  toRow(
    [
      "Terminating",
      ({ object }) => {
        // Kubernetes only marks an object for deletion while it has finalizers, and removes it
        // once the last is gone. Naming them tells what a stuck deletion waits for.
        const start = object.getDeletionStart();
        const finalizers = object.getFinalizers();

        // Without a start of deletion the row has no content, even if the object has finalizers.
        return (
          start && (
            <>
              Since <KubeResourceTimestamp timestamp={start} />
              {finalizers.length > 0 && <div>Waits for {finalizers.join(", ")}</div>}
            </>
          )
        );
      },
    ],
    15,
  ),
  toRow(["Name", ({ object }) => object.getName()], 20),
  toRow(
    [
      "Namespace",
      ({ object, ...tab }) => {
        // Objects of the whole cluster, such as nodes, have no namespace and so get no link.
        const namespace = object.getNs();

        return (
          namespace && (
            <LocalRefLinkButton apiVersion="v1" kind="Namespace" name={namespace} {...tab} />
          )
        );
      },
    ],
    30,
  ),
  getLabelsRow("Labels", 40, (object) => object.getLabels()),
  getLabelsRow("Annotations", 50, ({ metadata: { annotations } }) =>
    stringifyLabels(omit(annotations ?? {}, [lastAppliedConfiguration])),
  ),
  toRow(
    [
      "Controlled By",
      ({ object, ...tab }) => {
        const owners = object.getOwnerRefs();

        // An empty array would be truthy, so having no owners is told by undefined, as a missing
        // value.
        return owners.length === 0
          ? undefined
          : owners.map(({ uid, apiVersion, kind, name, namespace }) => (
              <div key={uid}>
                {kind} <LocalRefLinkButton {...{ apiVersion, kind, name, namespace }} {...tab} />
              </div>
            ));
      },
    ],
    60,
  ),
  getLabelsRow("Finalizers", 65, (object) => object.getFinalizers()),
];
