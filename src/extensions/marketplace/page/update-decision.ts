/*
 * Decides whether an installed extension is to change its version, and words the reason when it
 * stays. Without a chosen version, the general choice among the registry's versions decides, under
 * the organization's policy. A chosen version is instead checked step by step and either accepted
 * or refused with a reason. Nothing is installed here: the caller acts on the decision or shows
 * the sentence made of it.
 */
import { make } from "#core/container/injectable.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import type { RegistryDocument } from "#extensions/registry/contracts.ts";
import {
  type Availability,
  availabilityOfInstalledVersion,
  checkExplicitVersion,
} from "../fitting-versions.ts";
import type { InstalledPublicExtension } from "../installed-extension.ts";
import { policyOfVersionsInjectable, servedVersionsInjectable } from "./updates.ts";

/**
 * Adds to the general availability the two outcomes of an explicitly chosen version. No decision
 * at all means that there is nothing newer to go to.
 */
type Decision =
  | Availability
  | { readonly kind: "update"; readonly version: string; readonly because: "chosen" }
  | { readonly kind: "refused"; readonly version: string; readonly reason: string };

/** Decides what is to be done to an installed extension. */
export const decideOnUpdateInjectable = make(
  "decide-on-update-of-public-extension",
  (di) =>
    (
      { name, version: installedVersion }: InstalledPublicExtension,
      packument: RegistryDocument,
      toVersion?: string,
    ): Decision | undefined => {
      const choice = { packument, hostServedVersions: di.inject(servedVersionsInjectable).get() };

      if (toVersion === undefined) {
        return availabilityOfInstalledVersion({
          ...choice,
          ...di.inject(policyOfVersionsInjectable)(name),
          installedVersion,
        });
      }

      // Drops one full stop at the end, because the sentence built from a refusal adds its own:
      // "Not allowed." becomes "Not allowed" here and "Not allowed." again when shown.
      const refuse = (reason: string): Decision => ({
        kind: "refused",
        version: toVersion,
        reason: reason.replace(/\.$/, ""),
      });

      if (toVersion === installedVersion) {
        return refuse("this version is installed already");
      }

      // Asked for this very version, as a permission may differ between versions. It comes before
      // the check of fitness, so a version that is both forbidden and unfit is refused with the
      // policy's reason.
      const permission = di
        .inject(extensionGovernanceInjectionToken)
        .permissionFor(name, toVersion)
        .get();

      if (!permission.permitted) {
        return refuse(permission.reason);
      }

      const checked = checkExplicitVersion({ ...choice, version: toVersion });

      return checked.found
        ? { kind: "update", version: toVersion, because: "chosen" }
        : refuse(checked.reason);
    },
);

/** The reason why an installed version stays. */
export const whyItStays = (decision: Exclude<Decision, { kind: "update" }> | undefined): string => {
  if (!decision) {
    return "it is the newest version this Ostrel can run.";
  }

  // The reason for a version that isn't permitted is used as it stands, with no full stop added,
  // unlike the other reasons.
  return decision.kind === "not-permitted"
    ? `${decision.version} is out, but ${decision.reason}`
    : `${decision.reason}.`;
};
