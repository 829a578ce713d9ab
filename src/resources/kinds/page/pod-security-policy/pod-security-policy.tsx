/*
 * Declares both the list and the details of PodSecurityPolicies. The list brings no columns of its
 * own. The details split the spec up: allowed host paths get a table, each field named in groups
 * gets a section with its own title, and what remains goes into "Policy". Apart from the host
 * paths, values pass through toRows, which makes a drawer row of each field, and format, which
 * flattens nested values into text.
 */
import { omit, startCase } from "es-toolkit";
import {
  type PodSecurityPolicy,
  podSecurityPolicyKindBunch,
} from "#kube/kinds/pod-security-policy/pod-security-policy.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { podSecurityPolicyAllowedHostPathsComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";

export const podSecurityPolicyBunch = getKindList(podSecurityPolicyKindBunch, {
  columns: [],
});

/**
 * The kind is taken twice, so the table id and the table kind are one value under two names.
 */
export const {
  kind: podSecurityPolicyTableId,
  kind: podSecurityPoliciesTableKind,
  columnInjectionToken: podSecurityPolicyColumnInjectionToken,
} = podSecurityPolicyBunch;

type Fields = Readonly<Record<string, unknown>>;

/** `{ min: 1, max: 10 }` is "min: 1, max: 10". */
const format = (value: unknown): string => {
  if (Array.isArray(value)) {
    // The first item picks the separator. Objects already have commas inside, so two ranges need a
    // semicolon between them: "min: 1, max: 10; min: 20, max: 30". Plain items such as ["a", "b"]
    // give "a, b", and an empty list gives an empty text.
    return value.map(format).join(typeof value[0] === "object" ? "; " : ", ");
  }

  // The typeof of null is "object" too, and Object.entries would throw on it, so null goes to
  // String instead.
  return typeof value === "object" && value !== null
    ? Object.entries(value)
        .map(([name, part]) => `${name}: ${format(part)}`)
        .join(", ")
    : String(value);
};

const toRows = (fields: Fields) =>
  Object.entries(fields).map(([name, value]) => (
    <DrawerItem key={name} name={startCase(name)}>
      {format(value)}
    </DrawerItem>
  ));

/** Fields that are made up of several. */
const groups = {
  fsGroup: "FS Group",
  runAsGroup: "Run As Group",
  runAsUser: "Run As User",
  supplementalGroups: "Supplemental Groups",
  runtimeClass: "Runtime Class",
  seLinux: "SE Linux",
} as const;

type HostPath = { readonly pathPrefix?: string; readonly readOnly?: boolean };

const hostPathColumns = [
  { id: "path", header: "Path Prefix", renderValue: ({ pathPrefix }: HostPath) => pathPrefix },
  {
    id: "readOnly",
    header: "Readonly",
    // A path that doesn't say whether it is read-only shows "false", not "undefined".
    renderValue: ({ readOnly = false }: HostPath) => String(readOnly),
  },
];

const getFields = ({ spec }: PodSecurityPolicy) => spec as Fields;
/**
 * A policy without the field yields an empty list, which hides the section below.
 */
const getHostPaths = (policy: PodSecurityPolicy) =>
  (getFields(policy).allowedHostPaths ?? []) as readonly HostPath[];

export const podSecurityPolicyDetailsInjectable = getKindDetails(podSecurityPolicyKindBunch, {
  sections: [
    {
      title: "Policy",
      orderNumber: 10,
      // Leaves out what has a section of its own, so that no field is shown twice. A field added
      // to groups leaves this section by itself.
      Component: ({ object }) =>
        toRows(omit(getFields(object), [...Object.keys(groups), "allowedHostPaths"])),
    },
    {
      title: "Allowed Host Paths",
      orderNumber: 10,
      isVisible: (policy) => getHostPaths(policy).length > 0,
      Component: replaceable(
        podSecurityPolicyAllowedHostPathsComponentInjectionToken,
        ({ object }) => (
          <DetailItemTable
            items={getHostPaths(object)}
            columns={hostPathColumns}
            getRowId={({ pathPrefix = "" }) => pathPrefix}
          />
        ),
      ),
    },
    ...Object.entries(groups).map(([field, title]) => ({
      title,
      orderNumber: 10,
      // Tests for the key, since toRows can't list the entries of a group that is undefined.
      isVisible: (policy: PodSecurityPolicy) => field in getFields(policy),
      Component: ({ object }: DetailsProps<PodSecurityPolicy>) =>
        toRows(getFields(object)[field] as Fields),
    })),
  ],
});
