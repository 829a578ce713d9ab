/*
 * Describes how an `Overview` is shown in the details panel: a link to the vulnerability, its
 * title, the affected packages and a table of images. All of it is read from the object passed in,
 * and a click on an image opens the details of that image in the same tab.
 */
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines } from "#resources/details/page/values.tsx";
import type { OciImage } from "../oci-image.ts";
import { Overview } from "../overview.ts";
import { VulnerabilityLink } from "./vulnerability-tables.tsx";

/**
 * Stands outside the component, so the table gets the same array on every render. The id "name" is
 * also used as `primaryColumnId` below; change both together.
 */
const columns = [
  {
    id: "name",
    header: "Name",
    size: 150,
    renderValue: (image: OciImage) => image.getName(),
  },
  {
    id: "tag",
    header: "Tag",
    size: 100,
    renderValue: (image: OciImage) => image.metadata.tag,
  },
  {
    id: "namespaces",
    header: "Namespaces",
    size: 160,
    renderValue: (image: OciImage) => image.getNamespaces().join(", "),
  },
];

/** Where the fault is to be mended. */
const Images = ({ object, clusterId, tabId }: DetailsProps<Overview>) => {
  const show = useInjectDeferAwait(showKubeObjectDetailsPanelInjectionToken, tabId);

  return (
    <DetailItemTable
      items={object.getImages()}
      columns={columns}
      getRowId={(image) => image.getId()}
      primaryColumnId="name"
      onRowClick={({ selfLink }) => show({ clusterId, selfLink })}
    />
  );
};

/**
 * "Packages" gets one line per entry: openssl 3.0.1 with a `fixedVersion` of 3.0.2 reads "openssl
 * 3.0.1, fixed in 3.0.2", and without one it ends in "no fix yet".
 */
export const overviewDetailsInjectable = getKindDetails(
  { kindClass: Overview },
  {
    rows: [
      [
        "Vulnerability",
        ({ object }) => {
          // The first entry is enough for the link, while "Packages" goes through all of them. An
          // empty list gives undefined, and so no link.
          const [vulnerability] = object.getVulnerabilities();

          return vulnerability && <VulnerabilityLink {...vulnerability} />;
        },
      ],
      ["Title", ({ object }) => object.getTitle()],
      [
        "Packages",
        ({ object }) =>
          toLines(
            object
              .getVulnerabilities()
              .map(({ resource, installedVersion, fixedVersion }) =>
                [
                  `${resource} ${installedVersion}`,
                  fixedVersion ? `fixed in ${fixedVersion}` : "no fix yet",
                ].join(", "),
              ),
          ),
      ],
    ],
    sections: [{ title: "Images", orderNumber: 10, Component: Images }],
  },
);
