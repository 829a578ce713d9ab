/*
 * Joins the list page and the details of config maps, both built on the same kind bunch. The texts
 * get an editable section of their own, while binary entries are only listed by name and size.
 */
import { configMapKindBunch } from "#kube/kinds/config-map/config-map.ts";
import { configMapDataDetailsComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { ConfigMapData } from "./config-map-data.tsx";

export const configMapBunch = getKindList(configMapKindBunch, {
  columns: [["Keys", 320, (configMap) => configMap.getKeys()]],
});

export const {
  kind: configMapTableId,
  kind: configMapsTableKind,
  columnInjectionToken: configMapColumnInjectionToken,
  showTabBunch: showConfigMapsTabBunch,
  showTabInjectionToken: showConfigMapsTabInjectionToken,
  navigationTargetKind: configMapsNavigationTargetKind,
  navigateToInjectionToken: navigateToConfigMapsInjectionToken,
} = configMapBunch;

/**
 * Made once for the module: a component created anew in each render would be a new type to React,
 * which would then remount the editors each time.
 */
const Data = replaceable(configMapDataDetailsComponentInjectionToken, ConfigMapData);

/** In bytes, of the Base64 that it is sent in. */
const getSize = (encoded: string) => Math.floor((encoded.replace(/=+$/, "").length * 3) / 4);

/**
 * For a binary entry of "aGVsbG8=" the badge says 5 bytes: 7 characters remain without the
 * padding, and 7 * 3 / 4 = 5.25 is rounded down.
 */
export const configMapDetailsInjectable = getKindDetails(configMapKindBunch, {
  rows: [
    ["Immutable", ({ object }) => object.immutable && "Yes"],
    [
      "Binary Data",
      ({ object }) =>
        toBadges(
          Object.entries(object.binaryData ?? {}).map(
            ([name, encoded]) => `${name}: ${getSize(encoded)} bytes`,
          ),
        ),
    ],
  ],
  sections: [
    {
      title: "Data",
      orderNumber: 10,
      // A config map with nothing but binary data gets no Data section.
      isVisible: ({ data = {} }) => Object.keys(data).length > 0,
      Component: (props) => <Data {...props} configMapDataProperty="data" />,
    },
  ],
});
