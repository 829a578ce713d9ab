/*
 * Presents local extensions as records of the shape that installed extensions share. Each entry of
 * the listing becomes a record whose functions ask the user where a question is due, count the
 * action and then call the entry's own function. All of it happens inside one computed value, so a
 * change in the listing, in the policy or in the injected publishers, blockers and developers
 * builds the records anew. Titles come last because they depend on the whole list.
 */
import { computed } from "mobx";
import { getDirnameOfPathInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getTellingEnd } from "#core/utilities/texts/telling-ends.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import {
  type InstalledExtensionRecord,
  installedExtensionRecordsInjectionToken,
} from "#extensions/installed/contracts.ts";
import {
  confirmTurningOnLocalExtensionInjectionToken,
  type LocalExtension,
  localExtensionListingInjectionToken,
  openExtensionForDevelopmentInjectionToken,
  openLocalExtensionDetailsInjectionToken,
  publishingBlockedForInjectionToken,
  publishLocalExtensionInjectionToken,
} from "../contracts.ts";
import { openUninstallLocalExtensionModalInjectable } from "./asking.tsx";
import { noPublishing, tellOfLocalExtensionsInjectable } from "./contracts.ts";

/** Tells those of one name apart by their folders. */
const withTitles = (records: readonly InstalledExtensionRecord[]) =>
  records.map((record) => {
    const { id, name, directoryPath = "" } = record;
    // The id keeps a record from being compared with itself. A namesake without a directory still
    // counts, as an empty text, so the list is empty only if the name is unique.
    const folders = records.flatMap((other) =>
      other.name === name && other.id !== id ? (other.directoryPath ?? "") : [],
    );

    // Two extensions called "notes" both get a title with the telling end of their own folder. A
    // single "notes" gets none. The name itself stays as it is, since other code matches by it.
    return folders.length > 0
      ? { ...record, title: `${name} (${getTellingEnd(directoryPath, folders)})` }
      : record;
  });

export const localExtensionRecordsInjectable = getInjectable({
  id: "local-extension-records",
  injectionToken: installedExtensionRecordsInjectionToken,
  instantiate: async (di) => {
    const { value } = di.inject(localExtensionListingInjectionToken);
    const { publishingAllowed } = di.inject(extensionGovernanceInjectionToken);
    const getDirname = di.inject(getDirnameOfPathInjectionToken);
    const tell = di.inject(tellOfLocalExtensionsInjectable);
    const computedInjectMany = di.inject(computedInjectManyInjectionToken);
    // These lists are read in toRecord, within the computed value, and not here. Reading them now
    // would fix the records to what is registered at this moment.
    const publishers = computedInjectMany(publishLocalExtensionInjectionToken);
    const blockers = computedInjectMany(publishingBlockedForInjectionToken);
    const developers = computedInjectMany(openExtensionForDevelopmentInjectionToken);

    const toRecord = (extension: LocalExtension): InstalledExtensionRecord => {
      const { id: name, packageJsonPath, version, status, ungoverned } = extension;
      const directoryPath = getDirname(packageJsonPath);
      // Only the first registered implementation is used. An ungoverned extension gets no
      // publisher, and with that neither a publish function nor a reason why publishing is
      // blocked.
      const [publish] = ungoverned ? [] : publishers.get();
      const [whyBlocked] = blockers.get();
      const [develop] = developers.get();
      const isAllowed = publishingAllowed.get();

      const setDisabled: InstalledExtensionRecord["setDisabled"] = async (
        disabled,
        uiOrigin,
        { byOstrel = false } = { byOstrel: false },
      ) => {
        // Turning off needs no question, so the confirmation is asked for only when turning on.
        const goesOn =
          disabled ||
          (await di.inject(confirmTurningOnLocalExtensionInjectionToken)({
            name,
            uiOrigin,
            going: "enabled",
          }));

        if (goesOn) {
          // Counted after the confirmation, so a declined question leaves no trace. When the
          // program itself turns off a namesake, byOstrel is true and the action doesn't count as
          // the user's.
          tell(disabled ? "disable" : "enable", !byOstrel, { extensionName: name, uiOrigin });
          await extension.setDisabled(disabled);
        }
      };

      // The organization's ban comes first and holds for every version. Otherwise the blocker is
      // asked about a name and version, so a manifest without a version gets no check at this
      // point.
      const getBlockedBecause = () => {
        if (!isAllowed) {
          return async () => noPublishing;
        }

        return version === undefined ? undefined : async () => whyBlocked?.(name, version);
      };

      // The search for twins builds the same "local:" id from a path to leave an extension out of
      // its own results, so the two must change together. A withheld extension has no setDisabled,
      // which callers have to allow for.
      return {
        id: `local:${packageJsonPath}`,
        name,
        version,
        description: extension.description,
        author: extension.author,
        authorEmail: extension.authorEmail,
        repositoryUrl: extension.repositoryUrl,
        license: extension.license,
        origin: "Local",
        status,
        errorMessage: extension.errorMessage,
        withheldBecause: extension.withheldBecause,
        directoryPath,
        imageSource: { directoryPath },
        setDisabled: extension.mayBeTurnedOn ? setDisabled : undefined,
        uninstall: async (uiOrigin) => {
          // A declined question ends it here, with nothing counted and nothing removed.
          if (await di.inject(openUninstallLocalExtensionModalInjectable)(name, directoryPath)) {
            tell("uninstall", true, { extensionName: name, uiOrigin });
            await extension.uninstall();
          }
        },
        openDetails: (uiOrigin) => {
          tell("open-details", true, { extensionName: name, uiOrigin });

          return di.inject(openLocalExtensionDetailsInjectionToken)(packageJsonPath);
        },
        publish:
          publish && ((uiOrigin) => publish({ packageJsonPath, extensionName: name, uiOrigin })),
        publishBlockedBecause: publish && getBlockedBecause(),
        openForDevelopment:
          develop &&
          ((uiOrigin) => develop({ extensionDir: directoryPath, extensionId: name, uiOrigin })),
      };
    };

    return computed(() => withTitles(value.get().map(toRecord)));
  },
});
