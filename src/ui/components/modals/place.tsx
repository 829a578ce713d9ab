import { compact, uniq } from "es-toolkit";
import { Fragment } from "react";
import { Div, Span } from "#ui/elements/elements.ts";
import { useClusterOfDialog } from "./dialogs-of-clusters.ts";

/** Where that is which a dialog is about, by the names that the user knows. */
export type Place = {
  /** Those of all objects, in their order. Objects that belong to the whole cluster have none. */
  readonly namespaces?: readonly (string | undefined)[];
  readonly cluster?: string | undefined;
  /** The dialog closes when the user loses the cluster. */
  readonly clusterId?: string | undefined;
};

const longestList = 5;

/** Tells equal names apart: "Namespace shop · Cluster production" */
export const PlaceLine = ({ namespaces = [], cluster, clusterId }: Place) => {
  useClusterOfDialog(clusterId);
  const names = uniq(compact(namespaces));
  const more = names.length - longestList;
  const listed = names.slice(0, longestList).join(", ") + (more > 0 ? ` and ${more} more` : "");

  const parts = [
    { label: names.length > 1 ? "Namespaces" : "Namespace", name: listed },
    { label: "Cluster", name: cluster },
  ].filter(({ name }) => name);

  return (
    parts.length > 0 && (
      <Div $color="textMuted" $font={{ size: "xs", forceWrap: true }} $textSelectable>
        {parts.map(({ label, name }, index) => (
          <Fragment key={label}>
            {index > 0 && " · "}
            <Span $block="inline">
              {label} <b>{name}</b>
            </Span>
          </Fragment>
        ))}
      </Div>
    )
  );
};
