/*
 * Holds a table from types of volumes to columns, each a header with a function that renders a
 * value from the volume's source. Helpers cover what several types share, such as counts with
 * tooltips, flags and the files of config maps and secrets. Links are made by a function that the
 * caller passes in, so the renderers use no hooks and can be called on their own.
 */
import type { KeyToPath, Volume, VolumeProjection } from "kubernetes-types/core/v1.d.ts";
import type { ReactNode } from "react";
import { displayMode } from "#core/utilities/texts/file-modes.ts";
import { TooltipTable } from "#ui/components/tooltips/tooltip-table.tsx";
import { Span } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";

// What each type of volume tells, with what Kubernetes takes for granted where it tells nothing.

type Reference =
  { readonly name?: string | undefined; readonly namespace?: string | undefined } | undefined;

/** Leads to an object that a volume names, by default in the namespace of the pod. */
export type LinkTo = (kind: string, reference: Reference) => ReactNode;

/**
 * The header comes first and the renderer second; callers take the pair apart by position.
 */
export type VolumeColumn<Source> = readonly [
  header: string,
  render: (source: Source, linkTo: LinkTo) => ReactNode,
];

/**
 * Besides its name, a Kubernetes volume has one field for each type of source, so the remaining
 * keys are the types.
 */
export type VolumeType = Exclude<keyof Volume, "name">;

/** How many there are, and in a tooltip which. */
const toCount = (data: readonly (readonly [label: string, value: string])[]): ReactNode =>
  data.length > 0 && (
    <Span $tooltip={getTooltipProps({ Content: TooltipTable, contentProps: { data } })}>
      {data.length}
    </Span>
  );

/**
 * A missing map counts as empty, for which `toCount` gives false and React shows nothing, not a 0.
 */
const toCountOfMap = (map: Readonly<Record<string, string>> = {}) => toCount(Object.entries(map));

/**
 * The mode is compared with undefined and not tested for truth, so an explicit 0 is still shown
 * after the path.
 */
const toCountOfItems = (items: readonly KeyToPath[] = []) =>
  toCount(
    items.map(({ key, path, mode }) => [
      key,
      mode === undefined ? path : `${path} (${displayMode(mode)})`,
    ]),
  );

/**
 * React renders nothing for a boolean, so it is made into text. A missing flag reads "false".
 */
const toText = (value: boolean | undefined) => String(value ?? false);

/**
 * Asks for nothing but an optional `readOnly`, which lets sources of different types share this
 * column. `as const` keeps it a pair instead of an array of mixed items.
 */
const readOnly = [
  "Readonly",
  (source: { readonly readOnly?: boolean }) => toText(source.readOnly),
] as const;

/**
 * Spread into both `configMap` and `secret`, whose sources have these fields in common. The mode
 * uses `||`, so 0 is shown as the default 0o644 just like a missing one.
 */
const filesOfObject = [
  ["Items", ({ items }: { readonly items?: readonly KeyToPath[] }) => toCountOfItems(items)],
  [
    "Default File Mode",
    ({ defaultMode }: { readonly defaultMode?: number }) => displayMode(defaultMode || 0o644),
  ],
  ["Optional", ({ optional }: { readonly optional?: boolean }) => toText(optional)],
] as const;

/** Volumes of a cluster refer to more secrets than those of a pod. */
type CsiSecrets = Readonly<
  Record<
    | "controllerPublishSecretRef"
    | "controllerExpandSecretRef"
    | "nodePublishSecretRef"
    | "nodeStageSecretRef",
    Reference
  >
>;

/**
 * The source of a pod's own volume has just one of these fields in its type, which is why it is
 * cast. A field that is absent passes undefined to `linkTo`, which its type allows.
 */
const getCsiSecretColumn = (header: string, field: keyof CsiSecrets) =>
  [
    header,
    (source: object, linkTo: LinkTo) => linkTo("Secret", (source as Partial<CsiSecrets>)[field]),
  ] as const;

/**
 * An absent source gives undefined, so `??` moves on to the next. `{ secret: { name: "keys" } }`
 * becomes a link to that secret, while `{ serviceAccountToken: { path: "token" } }` falls through
 * to its key, "serviceAccountToken". An empty projection gives undefined.
 */
const describeProjection = (
  { configMap, secret, ...others }: VolumeProjection,
  linkTo: LinkTo,
): ReactNode =>
  (configMap && linkTo("ConfigMap", configMap)) ??
  (secret && linkTo("Secret", secret)) ??
  Object.keys(others)[0];

/**
 * Defaults are applied with `||`, so an empty text is replaced like a missing one: a `path` of ""
 * shows "/" for `cephfs`, and a `medium` of "" shows "Disk" for `emptyDir`. A secret affects file
 * paths in two ways. For `cephfs` it hides the path even if `secretFile` is set, whereas for `rbd`
 * a given `keyring` is still shown and only the default path is left out.
 */
export const volumeColumns: {
  /**
   * Keys are optional, so a type without an entry, such as `hostPath`, gives undefined and the
   * reader of this table has to handle that. The mapped type gives the renderers under each key
   * the source of exactly that type.
   */
  readonly [Type in VolumeType]?: readonly VolumeColumn<NonNullable<Volume[Type]>>[];
} = {
  cephfs: [
    ["Monitors", ({ monitors }) => toCount(monitors.map((each, index) => [`${index + 1}`, each]))],
    ["Mount Path", ({ path }) => path || "/"],
    ["Username", ({ user }) => user || "admin"],
    ["Secret", ({ secretRef }, linkTo) => linkTo("Secret", secretRef)],
    [
      "Secret Filepath",
      ({ secretRef, secretFile }) => !secretRef && (secretFile || "/etc/ceph/user.secret"),
    ],
    readOnly,
  ],
  configMap: [["Config Map", (source, linkTo) => linkTo("ConfigMap", source)], ...filesOfObject],
  csi: [
    ["Driver", ({ driver }) => driver],
    readOnly,
    ["Filesystem Type", ({ fsType }) => fsType || "ext4"],
    getCsiSecretColumn("Controller Publish Secret", "controllerPublishSecretRef"),
    getCsiSecretColumn("Controller Expand Secret", "controllerExpandSecretRef"),
    getCsiSecretColumn("Node Publish Secret", "nodePublishSecretRef"),
    getCsiSecretColumn("Node Stage Secret", "nodeStageSecretRef"),
    ["Attributes", ({ volumeAttributes }) => toCountOfMap(volumeAttributes)],
  ],
  downwardAPI: [
    [
      "Items",
      ({ items = [] }) =>
        toCount(
          items.map(({ path, fieldRef, resourceFieldRef }) => [
            path,
            fieldRef?.fieldPath ?? resourceFieldRef?.resource ?? "",
          ]),
        ),
    ],
  ],
  emptyDir: [
    ["Medium", ({ medium }) => medium || "Disk"],
    ["Size Limit", ({ sizeLimit }) => sizeLimit],
  ],
  ephemeral: [
    ["Storage Class", ({ volumeClaimTemplate }) => volumeClaimTemplate?.spec.storageClassName],
    ["Size", ({ volumeClaimTemplate }) => volumeClaimTemplate?.spec.resources?.requests?.storage],
    [
      "Access Modes",
      ({ volumeClaimTemplate }) => volumeClaimTemplate?.spec.accessModes?.join(", "),
    ],
  ],
  flexVolume: [
    ["Driver", ({ driver }) => driver],
    ["Filesystem Type", ({ fsType }) => fsType],
    readOnly,
    ["Secret", ({ secretRef }, linkTo) => linkTo("Secret", secretRef)],
    ["Options", ({ options }) => toCountOfMap(options)],
  ],
  persistentVolumeClaim: [
    ["Claim", ({ claimName }, linkTo) => linkTo("PersistentVolumeClaim", { name: claimName })],
    readOnly,
  ],
  projected: [
    [
      "Sources",
      ({ sources = [] }, linkTo) =>
        sources.map((source, index) => (
          <span key={String(index)}>
            {index > 0 && ", "}
            {describeProjection(source, linkTo)}
          </span>
        )),
    ],
  ],
  rbd: [
    ["Ceph Monitors", ({ monitors }) => monitors.join(", ")],
    ["Image", ({ image }) => image],
    ["Filesystem Type", ({ fsType }) => fsType || "ext4"],
    ["Pool", ({ pool }) => pool || "rbd"],
    ["User", ({ user }) => user || "admin"],
    ["Authentication Secret", ({ secretRef }, linkTo) => linkTo("Secret", secretRef)],
    ["Keyring Path", ({ keyring, secretRef }) => keyring || (!secretRef && "/etc/ceph/keyring")],
    readOnly,
  ],
  scaleIO: [
    ["Gateway", ({ gateway }) => gateway],
    ["System", ({ system }) => system],
    ["Secret", ({ secretRef }, linkTo) => linkTo("Secret", secretRef)],
    ["SSL Enabled", ({ sslEnabled }) => toText(sslEnabled)],
    ["Protection Domain Name", ({ protectionDomain }) => protectionDomain],
    ["Storage Pool", ({ storagePool }) => storagePool],
    ["Storage Mode", ({ storageMode }) => storageMode || "ThinProvisioned"],
    ["Volume Name", ({ volumeName }) => volumeName],
    ["Filesystem Type", ({ fsType }) => fsType || "xfs"],
    readOnly,
  ],
  secret: [
    ["Secret", ({ secretName }, linkTo) => linkTo("Secret", { name: secretName })],
    ...filesOfObject,
  ],
};
