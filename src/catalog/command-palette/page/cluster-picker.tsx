/*
 * Renders two groups of clusters in the palette's select and hands the chosen id to its caller.
 * Names and groups are read from observables while rendering, so the list follows clusters that
 * come, go or are renamed.
 */
import type { IComputedValue } from "mobx";
import { observer } from "mobx-react";
import { ClusterIcon } from "#catalog/clusters/page/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { PaletteSelect } from "./palette-select.tsx";

type OfCluster = { readonly id: string };

/** A search field over all clusters. Those that the user selected last stand above the others. */
export const ClusterPicker = observer(
  ({
    clusters,
    clusterDisplayName,
    selectCluster,
    closeCommandPalette,
  }: {
    readonly clusters: IComputedValue<{
      readonly recentlySelectedClusters: readonly OfCluster[];
      readonly notRecentlySelectedClusters: readonly OfCluster[];
    }>;
    readonly clusterDisplayName: (clusterId: string) => IComputedValue<string | undefined>;
    readonly selectCluster: (clusterId: string) => unknown;
    readonly closeCommandPalette: () => void;
  }) => {
    const { recentlySelectedClusters, notRecentlySelectedClusters } = clusters.get();
    // A cluster whose name is undefined still gets an option, with an empty label.
    const toOption = ({ id }: OfCluster) => ({
      value: id,
      label: clusterDisplayName(id).get() ?? "",
    });

    // Recent clusters keep the order in which they are given, as it carries meaning; the others
    // are sorted by label.
    const groups = [
      { label: "Recently Selected", options: recentlySelectedClusters.map(toOption) },
      {
        label: "Others",
        options: notRecentlySelectedClusters
          .map(toOption)
          .toSorted((one, other) => one.label.localeCompare(other.label)),
      },
    ];

    return (
      <PaletteSelect
        id="select-cluster-input"
        placeholder="Search clusters by name..."
        options={groups}
        styles={{
          // The line separates the groups, so it is left out when nothing stands above "Others".
          group: (_, { data }) =>
            data.label === "Others" && recentlySelectedClusters.length > 0
              ? { borderTop: "1px solid var(--borderColor)" }
              : {},
        }}
        formatOptionLabel={({ value, label }) => (
          <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
            <ClusterIcon clusterId={value} $size="m" />
            {label}
          </Div>
        )}
        onChange={(option) => {
          // Closing comes first, so that the selection acts when the palette is already on its way
          // out. Without an option, closing is all that happens.
          closeCommandPalette();

          if (option) {
            selectCluster(option.value);
          }
        }}
      />
    );
  },
);
