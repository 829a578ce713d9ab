/*
 * Lists the platforms an image is published for, with the size to pull and the age of each. The
 * manifest list is loaded by the uid of the image, behind a spinner, and its entries are then
 * joined by digest with the manifests of a second store. An entry whose manifest is not there
 * still gets a row, with "-" for size and age. Clicking a platform opens the details of its
 * manifest.
 */
import dayjs from "dayjs";
import relativeTime from "dayjs/plugin/relativeTime.js";
import { sumBy } from "es-toolkit";
import { observer } from "mobx-react";
import { useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { bytesToUnits } from "#core/utilities/texts/quantities.ts";
import type { ManifestListEntry, Platform } from "#dashboards/registries/contracts.ts";
import { getSyntheticPath } from "#kube/api/synthetic-objects.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Table, TableHead, TableRow } from "#ui/components/table-legacy/table.tsx";
import { TableCell } from "#ui/components/table-legacy/table-cell.tsx";
import { OciImageManifest } from "../image-manifests.ts";
import type { OciImage } from "../oci-image.ts";
import {
  ociImageManifestListStoreInjectionToken,
  ociImageManifestStoreInjectionToken,
} from "../stores.ts";
import { InteractiveElement } from "./drawer-parts.tsx";

// `fromNow` in the table comes from this plugin, so it has to be added before the first render.
dayjs.extend(relativeTime);

/** How much has to be pulled for an image: "52.1MiB" */
export const getCompressedSize = (manifest: OciImageManifest | undefined): string => {
  // A layer without a size counts as 0: sizes of 1000, 2000 and none give 3000. Without a manifest
  // or layers the sum is 0, which is shown as "-".
  const size = sumBy(manifest?.metadata.manifest.layers ?? [], (layer) => layer.size ?? 0);

  return size > 0 ? bytesToUnits(size) : "-";
};

/**
 * Used for display and for the comparison with `metadata.platforms` of the image, so a change of
 * form, as in "linux/amd64", would break the match. A missing part becomes "-".
 */
const format = ({ os = "-", architecture = "-" }: Platform) => `${os}/${architecture}`;

type Row = {
  readonly digest: string;
  readonly platform: Platform;
  /**
   * Whether the image itself names this platform among its own.
   */
  readonly isUsed: boolean;
  /**
   * Undefined when the store has no manifest of this digest.
   */
  readonly manifest: OciImageManifest | undefined;
};

const toRow = (
  { digest, platform = {} }: ManifestListEntry,
  image: OciImage,
  manifests: readonly OciImageManifest[],
): Row => {
  const manifest = manifests.find(({ metadata }) => metadata.digest === digest);
  // The platform of the entry counts only if it has both parts; otherwise that of the manifest is
  // taken whole. An entry with just "linux" and a manifest for linux/arm64 is compared as
  // "linux/arm64".
  const known = platform.os && platform.architecture ? platform : manifest?.metadata.platform;

  // For display the two are merged field by field, and the entry wins. If neither knows a
  // platform, the row is not marked as used.
  return {
    digest,
    platform: { ...manifest?.metadata.platform, ...platform },
    isUsed: known !== undefined && image.metadata.platforms.includes(format(known)),
    manifest,
  };
};

type TableProps = {
  readonly entries: readonly ManifestListEntry[];
  readonly image: OciImage;
  readonly manifests: readonly OciImageManifest[];
  readonly clusterId: string;
  readonly tabId: string;
};

/** The platforms that an image is for. Those of the nodes that run it come first. */
export const PlatformTable = ({ entries, image, manifests, clusterId, tabId }: TableProps) => {
  const show = useInjectDeferAwait(showKubeObjectDetailsPanelInjectionToken, tabId);
  // The sort is stable, so the used platforms, and likewise the others, keep the order of the
  // manifest list among themselves.
  const rows = entries
    .map((entry) => toRow(entry, image, manifests))
    .toSorted((one, other) => Number(other.isUsed) - Number(one.isUsed));

  // Needs only the name and the digest, so a path can be made even for a row without a manifest.
  const showManifest = (digest: string) =>
    show({
      clusterId,
      selfLink: getSyntheticPath(OciImageManifest, `${image.metadata.fullName}@${digest}`),
    });

  return (
    <Table
      id="oci-image-platforms"
      items={rows}
      sortable={{
        platform: ({ platform }) => `${platform.os}-${platform.architecture}`,
        // Compares bytes, not the text shown, by which "900KiB" would come after "52.1MiB".
        size: ({ manifest }) =>
          sumBy(manifest?.metadata.manifest.layers ?? [], ({ size = 0 }) => size),
        created: ({ manifest }) => manifest?.metadata.creationTimestamp ?? "",
      }}
      noItems={<NoItemsDetailItem>Could not fetch platform information</NoItemsDetailItem>}
      renderRow={(row) => (
        <TableRow key={row.digest} sortItem={row}>
          <TableCell>
            <InteractiveElement
              $color={row.isUsed ? "primary" : "textDefault"}
              $onClick={() => showManifest(row.digest)}
            >
              {format(row.platform)}
            </InteractiveElement>
          </TableCell>
          <TableCell>{getCompressedSize(row.manifest)}</TableCell>
          <TableCell>
            {row.manifest?.metadata.creationTimestamp
              ? dayjs(row.manifest.metadata.creationTimestamp).fromNow()
              : "-"}
          </TableCell>
        </TableRow>
      )}
    >
      {rows.length > 0 && (
        <TableHead flat>
          <TableCell sortBy="platform">Platform</TableCell>
          <TableCell sortBy="size">Size</TableCell>
          <TableCell sortBy="created">Created</TableCell>
        </TableHead>
      )}
    </Table>
  );
};

/** Asks the registry of an image for its platforms. */
export const Platforms = observer(({ object: image, clusterId, tabId }: DetailsProps<OciImage>) => {
  const lists = useInject(ociImageManifestListStoreInjectionToken, { clusterId });
  const manifests = useInject(ociImageManifestStoreInjectionToken, { clusterId });
  // Starts as true, because the effect runs after the first render, which would otherwise say that
  // nothing could be fetched.
  const [isLoading, setIsLoading] = useState(true);
  const { uid, tag } = image.metadata;

  // The tag is not part of the request, but a change of it has to load the list again.
  useEffect(() => {
    // Cleared by the cleanup, so that a late answer for an earlier image does not end the spinner
    // of the present one.
    let isCurrent = true;
    setIsLoading(true);

    lists
      .load({ name: uid })
      // The table says that nothing is known.
      .catch(() => {})
      .finally(() => isCurrent && setIsLoading(false));

    return () => {
      isCurrent = false;
    };
  }, [lists, uid, tag]);

  return isLoading ? (
    <Spinner $size="m" />
  ) : (
    <PlatformTable
      entries={lists.getById(uid)?.metadata.manifests ?? []}
      image={image}
      manifests={manifests.items}
      clusterId={clusterId}
      tabId={tabId}
    />
  );
});
