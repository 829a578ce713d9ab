import { groupBy } from "es-toolkit";
import type { VulnerabilityRecord } from "#dashboards/registries/contracts.ts";
import { compareFindings } from "./severities.ts";

type AffectedPackage = Pick<VulnerabilityRecord, "resource" | "installedVersion" | "fixedVersion">;

/** A fault with all packages of an image that have it. */
export type MergedVulnerability = Pick<
  VulnerabilityRecord,
  "vulnerabilityID" | "severity" | "title" | "primaryLink"
> & { readonly packages: readonly AffectedPackage[] };

/** The worst first. */
export const mergeVulnerabilities = (
  records: readonly Omit<VulnerabilityRecord, "image">[],
): readonly MergedVulnerability[] =>
  Object.values(groupBy(records, ({ vulnerabilityID }) => vulnerabilityID))
    .map((alike) => {
      // The same fault can be worse in one package than in another.
      const [worst] = alike.toSorted(compareFindings) as [(typeof alike)[number]];
      const { vulnerabilityID, severity, title, primaryLink } = worst;

      return {
        vulnerabilityID,
        severity,
        title,
        primaryLink,
        packages: alike.map(({ resource, installedVersion, fixedVersion }) => ({
          resource,
          installedVersion,
          fixedVersion,
        })),
      };
    })
    .toSorted(compareFindings);
