/*
 * Checks what the columns of a volume show, by calling their render functions directly instead of
 * mounting a component. `describe` turns a volume into an object from headers to values, and each
 * case compares part of it.
 */
import type { Volume } from "kubernetes-types/core/v1.d.ts";
import { isValidElement } from "react";
import { expect, it } from "vitest";
import {
  type LinkTo,
  type VolumeColumn,
  type VolumeType,
  volumeColumns,
} from "./volume-columns.tsx";

/**
 * Stands in for real links with text that tells kind, namespace and name, such as "Secret of the
 * pod/ceph". Without a name it gives undefined or an empty text.
 */
const linkTo: LinkTo = (kind, reference) =>
  reference?.name && `${kind} ${reference.namespace ?? "of the pod"}/${reference.name}`;

const describe = (volume: Omit<Volume, "name">) => {
  // A sample has one key, its type, so the first entry gives both the type and its source.
  const [[type, source] = ["", {}]] = Object.entries(volume);
  const columns = volumeColumns[type as VolumeType] as readonly VolumeColumn<object>[];

  return Object.fromEntries(
    columns.map(([header, render]) => {
      const value = render(source, linkTo);

      // Counts come wrapped in an element with a tooltip. Taking its children lets a case expect
      // the bare number, such as 2 for two monitors.
      return [header, isValidElement<{ children: unknown }>(value) ? value.props.children : value];
    }),
  );
};

it.each<[what: string, volume: Omit<Volume, "name">, shown: object]>([
  [
    "a secret in place of a file with it",
    { cephfs: { monitors: ["a", "b"], secretFile: "/keys", secretRef: { name: "ceph" } } },
    { Monitors: 2, "Mount Path": "/", Secret: "Secret of the pod/ceph", "Secret Filepath": false },
  ],
  [
    "where keys lie unless it is told",
    { rbd: { monitors: ["a", "b"], image: "disk" } },
    { "Ceph Monitors": "a, b", Pool: "rbd", "Keyring Path": "/etc/ceph/keyring" },
  ],
  [
    "no such place beside a secret",
    { rbd: { monitors: [], image: "disk", secretRef: { name: "ceph" } } },
    { "Authentication Secret": "Secret of the pod/ceph", "Keyring Path": false },
  ],
  [
    "the modes of files as chmod takes them",
    { secret: { secretName: "keys", items: [{ key: "a", path: "x", mode: 256 }], defaultMode: 0 } },
    { Items: 1, "Default File Mode": "0o644", Optional: "false" },
  ],
  [
    "what is read by default",
    { csi: { driver: "disks" } },
    { Readonly: "false", Attributes: false },
  ],
])("tells of a volume %s", (_, volume, shown) => {
  // `toMatchObject` looks only at the headers that a case lists, so the other columns of that type
  // may show anything.
  expect(describe(volume)).toMatchObject(shown);
});
