/*
 * Supplies the details of an image and of its manifests. For an image, ImageRows shows the tag,
 * digest and status, then the pods that run it, then what scans have found. TagVulnerabilities
 * needs only the image, not the tab, so it can be used outside these details too. The manifest
 * details are declared as rows of title and getter, with the build history as a section of its
 * own. The components that read scan state are observers, so they follow a scan as it proceeds.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { getInjectable } from "#core/container/injectable.ts";
import { bytesToUnits } from "#core/utilities/texts/quantities.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  getKindDetails,
  type KindDetails,
  kindDetailsInjectionToken,
} from "#resources/details/page/kind-details.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { DrawerItem, ExpandableDrawerItem } from "#ui/components/drawer/rows.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Table, TableHead, TableRow } from "#ui/components/table-legacy/table.tsx";
import { TableCell } from "#ui/components/table-legacy/table-cell.tsx";
import { LocaleDate } from "#ui/components/texts/dates.tsx";
import { type LayerHistoryEntry, OciImageManifest } from "../image-manifests.ts";
import { mergeVulnerabilities } from "../merge-vulnerabilities.ts";
import type { ExposedSecretState, OciImage, VulnerabilityState } from "../oci-image.ts";
import { ConditionalDrawerParamToggler } from "./drawer-parts.tsx";
import { getCompressedSize, Platforms } from "./platforms.tsx";
import { RegistryScan } from "./registry-scan.tsx";
import { DetailsScanStatus, Findings } from "./scan-status.tsx";
import { SeverityBadge } from "./severities.tsx";
import { ExposedSecretsTable, VulnerabilitiesTable } from "./vulnerability-tables.tsx";

type Props = DetailsProps<OciImage>;

const UsedByPods = ({ object, ...tab }: Props) => {
  // These come from the owner references of the image's metadata, so an image without any shows no
  // row.
  const pods = object.getPods();

  return pods.length === 0 ? null : (
    <ConditionalDrawerParamToggler
      id="used-by-pods"
      name="Used By Pods"
      itemsCount={pods.length}
      minItemsCountForToggle={1}
      collapsedContent={`${pods.length} pods`}
    >
      {pods.map(({ name, namespace }) => (
        <div key={`${namespace}/${name}`}>
          {toLink("v1", "Namespace", namespace, tab)} / {toLink("v1", "Pod", name, tab, namespace)}
        </div>
      ))}
    </ConditionalDrawerParamToggler>
  );
};

/** A row that opens to a table of what was found. */
const FindingsRow = ({
  id,
  name,
  state,
  of: things,
  children,
}: {
  readonly id: string;
  readonly name: string;
  /**
   * Both kinds of state have status, counts and items, which is all that the row needs.
   */
  readonly state: VulnerabilityState | ExposedSecretState;
  readonly of: string;
  /**
   * Shown only if the state has items. Otherwise the row cannot be opened and the summary takes
   * its place, so an empty table never appears.
   */
  readonly children: ReactNode;
}) =>
  state.status === "scanning" ? (
    <DrawerItem name={name}>
      <Spinner $size="m" />
    </DrawerItem>
  ) : (
    <ExpandableDrawerItem
      id={id}
      name={name}
      fullWidthContent
      isExpandable={state.items.length > 0}
      collapsedContent={<Findings state={state} of={things} />}
    >
      {state.items.length > 0 ? children : <Findings state={state} of={things} />}
    </ExpandableDrawerItem>
  );

/** The vulnerabilities of an image. */
export const TagVulnerabilities = observer(({ object }: Pick<Props, "object">) => {
  // The two states are separate boxes, so one can still be scanning while the other already has
  // its findings.
  const state = object.vulnerabilities.get();
  const secrets = object.exposedSecrets.get();
  const { scanDate, scanner, source, highestSeverity, status, imageMatch } = state;
  // The scanner's name is preferred to the source, and missing parts are dropped. A scanner "abc"
  // of version "1.2" gives "abc 1.2", a source alone gives just its name, and with neither the
  // text is empty and its row is left out.
  const scannedBy = [scanner?.name ?? source, scanner?.version].filter(Boolean).join(" ");

  // Without a highest severity the first row falls back to the scan status. The vulnerabilities
  // row decides by the items whether it can be opened, but its table is made from the merged
  // records, so both have to describe the same scan.
  return (
    <>
      <DrawerItem name="Severity">
        {highestSeverity ? (
          <SeverityBadge severity={highestSeverity} />
        ) : (
          <DetailsScanStatus status={status} />
        )}
      </DrawerItem>
      {scanDate && (
        <DrawerItem name="Scanned">
          <LocaleDate date={scanDate} />
        </DrawerItem>
      )}
      {scannedBy && (
        <DrawerItem name="Scan Result Source">
          {scannedBy}
          {imageMatch === "tag" && ", by tag"}
        </DrawerItem>
      )}
      <FindingsRow id="vulnerabilities" name="Vulnerabilities" state={state} of="vulnerabilities">
        <VulnerabilitiesTable vulnerabilities={mergeVulnerabilities(state.records)} />
      </FindingsRow>
      <FindingsRow id="exposed-secrets" name="Exposed Secrets" state={secrets} of="exposed secrets">
        <ExposedSecretsTable secrets={secrets.items} />
      </FindingsRow>
    </>
  );
});

/**
 * The status is read inside the render, so the row changes by itself when a scan begins or ends.
 */
const ImageRows = observer((props: Props) => {
  const { object } = props;
  const { tag, digest } = object.metadata;

  return (
    <>
      <DrawerItem name="Tag">
        {tag} <RegistryScan {...props} />
      </DrawerItem>
      {digest && <DrawerItem name="Image Digest">{digest}</DrawerItem>}
      <DrawerItem name="Status">
        <DetailsScanStatus status={object.vulnerabilities.get().status} />
      </DrawerItem>
      <UsedByPods {...props} />
      <TagVulnerabilities object={object} />
    </>
  );
});

/**
 * The key is written out here, while the apiBase of OciImage is built from syntheticApiVersion. A
 * change of that constant does not reach this line.
 */
export const ociImageDetailsInjectable = getInjectable({
  id: "details-of-oci-image",
  injectionToken: kindDetailsInjectionToken.for("/apis/fake.ostrelapps.dev/ociimages"),
  // The components take an OciImage, which is narrower than what KindDetails declares. The cast
  // also turns off type checks for this object, so a misspelled field would not be reported.
  instantiate: () =>
    ({
      rows: [{ id: "image", orderNumber: 70, Component: ImageRows }],
      sections: [{ title: "Platforms", orderNumber: 10, Component: Platforms }],
    }) as unknown as KindDetails,
});

/** The steps by which an image was built. */
export const HistoryTable = ({ history }: { readonly history: readonly LayerHistoryEntry[] }) => (
  <Table
    items={history}
    renderRow={({ created_by: command, comment, size }) => (
      <TableRow
        key={`${command}${comment}${size}`}
        $style={{ alignItems: "flex-start" }}
        $font={{ forceWrap: true }}
      >
        <TableCell $style={{ flexGrow: 5 }}>{command ?? comment}</TableCell>
        <TableCell>{size === undefined ? "-" : bytesToUnits(size)}</TableCell>
      </TableRow>
    )}
  >
    <TableHead flat>
      <TableCell $style={{ flexGrow: 5 }}>Command</TableCell>
      <TableCell>Size</TableCell>
    </TableHead>
  </Table>
);

/**
 * A manifest may lack a platform, and the row's value is then undefined rather than a text with
 * holes. Otherwise it reads like "linux/arm64".
 */
export const ociImageManifestDetailsInjectable = getKindDetails(
  { kindClass: OciImageManifest },
  {
    rows: [
      [
        "Platform",
        ({ object: { metadata } }) =>
          metadata.platform && `${metadata.platform.os}/${metadata.platform.architecture}`,
      ],
      ["Tag", ({ object }) => object.metadata.tag],
      ["Digest", ({ object }) => object.metadata.digest],
      ["Size", ({ object }) => getCompressedSize(object)],
    ],
    sections: [
      {
        title: "Layers",
        orderNumber: 10,
        // Without build steps the section is hidden, as its table would have only a head.
        isVisible: ({ metadata }) => metadata.manifestHistory.length > 0,
        Component: ({ object }) => <HistoryTable history={object.metadata.manifestHistory} />,
      },
    ],
  },
);
