/*
 * Keeps the stored local extensions in line with what the organization allows. A reaction, started
 * in the application window, waits until the governance has settled and passes its yes or no to a
 * function that goes through the installed extensions one by one. That function writes or removes
 * the withholding reason through the store, which in turn stops or starts the extension. The user
 * is notified, and the action counted, only if at least one entry was affected.
 */
import { reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { toCounted } from "#core/utilities/texts/counted.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import {
  extensionGovernanceInjectionToken,
  ungovernedExtensionManifestFlag,
} from "#extensions/governance/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import {
  installedExtensionsInjectionToken,
  restoreInstalledExtensionInjectionToken,
  withholdInstalledExtensionInjectionToken,
} from "../contracts.ts";
import { noLocalExtensions, tellOfLocalExtensionsInjectable } from "./contracts.ts";

/** Holds all local extensions back, or restores them, as the organisation says. */
export const applyPolicyToLocalExtensionsInjectable = make(
  "apply-policy-to-local-extensions",
  (di) => {
    const { honoursUngovernedFlag } = di.inject(extensionGovernanceInjectionToken);
    const tell = di.inject(tellOfLocalExtensionsInjectable);

    const show = (text: string, id: string) => {
      for (const showInfo of di.injectMany(showInfoNotificationInjectionToken)) {
        showInfo(text, { id });
      }
    };

    // The manifest is read only while the flag is honoured. A failed read, a value that is no
    // object, or a flag that is anything but exactly true, such as the text "true", means the
    // extension is not left alone.
    const isLeftAlone = async (packageJsonPath: string) => {
      const read = honoursUngovernedFlag.get()
        ? await di.inject(readJsonFileInjectable)(packageJsonPath)
        : undefined;

      return (
        read?.isOk === true &&
        isObject(read.value) &&
        (read.value as Readonly<Record<string, unknown>>)[ungovernedExtensionManifestFlag] === true
      );
    };

    return async (areAllowed: boolean): Promise<void> => {
      // Copied into an array because the loops below replace entries of the same map while they
      // run.
      const extensions = [
        ...(await di.inject(installedExtensionsInjectionToken).promise()).values(),
      ];
      const heldBack = extensions.filter(({ withheldBecause }) => withheldBecause !== undefined);

      if (areAllowed) {
        // Restoring lifts only the policy's reason. One that the user had disabled is counted as
        // restored too, but stays off.
        for (const { packageJsonPath } of heldBack) {
          await di.inject(restoreInstalledExtensionInjectionToken)(packageJsonPath);
        }

        if (heldBack.length > 0) {
          show(
            `Your organization allows local extensions again: ${toCounted(heldBack.length, "local extension")} restored.`,
            "local-extensions-restored",
          );
          tell("restore", false, { count: heldBack.length });
        }

        return;
      }

      let count = 0;

      for (const { packageJsonPath, withheldBecause } of extensions) {
        // Those already withheld are skipped, which also spares reading their manifests. Of three
        // extensions, one withheld before and one left alone, the count becomes 1. At the next
        // start it stays 0, so the same message isn't shown again.
        if (withheldBecause === undefined && !(await isLeftAlone(packageJsonPath))) {
          await di.inject(withholdInstalledExtensionInjectionToken)(
            packageJsonPath,
            noLocalExtensions,
          );
          count += 1;
        }
      }

      if (count > 0) {
        show(
          `${noLocalExtensions} ${toCounted(count, "local extension")} held back.`,
          "local-extensions-held-back",
        );
        tell("withhold", false, { count });
      }
    };
  },
);

export const holdBackLocalExtensionsByPolicyInjectable = getInstantInjectableBunch({
  id: "hold-back-local-extensions-by-policy",
  windows: ["application"],
  run: {
    consumptions: [extensionGovernanceInjectionToken, withOrphanPromiseForInjectionToken],
    instantiate: (di) => () => () => {
      const { settled, localExtensionsAllowed } = di.inject(extensionGovernanceInjectionToken)();
      const apply = di.inject(withOrphanPromiseForInjectionToken)()(
        "apply-policy-to-local-extensions",
      )(di.inject(applyPolicyToLocalExtensionsInjectable)());

      // Undefined stands for a governance that hasn't settled, so nothing is withheld or restored
      // on a provisional answer. Firing at once covers a governance that had settled before this
      // ran. The returned disposer ends the reaction.
      return reaction(
        () => (settled.get() ? localExtensionsAllowed.get() : undefined),
        (areAllowed) => {
          if (areAllowed !== undefined) {
            apply(areAllowed);
          }
        },
        { fireImmediately: true },
      );
    },
  },
});
