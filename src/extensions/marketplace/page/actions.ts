/*
 * Runs the users' actions on public extensions: it gathers the facts for a question, asks it, and
 * changes something after a yes. Enabling skips the question when there is nothing to warn about.
 * A recurring concern is the twin, a turned-on local extension of the same name, which must be
 * turned off before the public one runs. The helpers find that twin, word the messages and install
 * in its place, while the actual installing, updating and uninstalling is left to injected
 * functions.
 */
import { lt } from "semver";
import { make } from "#core/container/injectable.ts";
import {
  combineInstalledExtensionRecords,
  type InstalledExtensionRecord,
  installedExtensionRecordsInjectionToken,
  turnedOnTwinOf,
} from "#extensions/installed/contracts.ts";
import { localExtensionCloningInjectionToken } from "#extensions/local/contracts.ts";
import {
  fetchRegistryDocumentInjectable,
  type Listing,
  searchListingsInjectable,
} from "#extensions/registry/contracts.ts";
import { loadHostPackagesInjectionToken } from "#extensions/runtime/contracts.ts";
import { powersOfExtensions } from "../installed-extension.ts";
import { automaticUpdatesInjectable } from "./automatic-updates.tsx";
import { confirmInMarketplaceInjectable } from "./confirming.tsx";
import { installedPublicExtensionsStateInjectable } from "./installed-state.ts";
import { type InstallRequest, installPublicExtensionFromRegistryInjectable } from "./installing.ts";
import { publicExtensionsInjectable } from "./search.ts";
import { setPublicExtensionDisabledInjectable } from "./turning-on.ts";
import { uninstallPublicExtensionInjectable } from "./uninstalling.ts";
import { decideOnUpdateInjectable } from "./update-decision.ts";
import { updatePublicExtensionFromRegistryInjectable } from "./updating.ts";

type Request = { readonly name: string; readonly uiOrigin: string };

const getTwinParagraph = (name: string) =>
  `Your local extension ${name} is turned on. It will be turned off, as only one of the two can run.`;

const pinnedParagraph =
  "A version that you choose stays until you update it yourself. Automatic updates leave it alone.";

/**
 * Callers pass optional paragraphs in place, such as `twin && getTwinParagraph(name)`. Undefined
 * ones are dropped before joining, so "a", undefined, "b" gives two paragraphs with one blank line
 * between them.
 */
const toMessage = (...paragraphs: readonly (string | undefined)[]) =>
  paragraphs.filter((paragraph) => paragraph !== undefined).join("\n\n");

/** The users' actions on public extensions, each after a yes. */
export const publicExtensionActionsInjectable = make("public-extension-actions", (di) => {
  const confirm = di.inject(confirmInMarketplaceInjectable);
  const installFromRegistry = di.inject(installPublicExtensionFromRegistryInjectable);
  const updateFromRegistry = di.inject(updatePublicExtensionFromRegistryInjectable);
  const setDisabled = di.inject(setPublicExtensionDisabledInjectable);

  // The records are combined anew on every call, so the answer holds for the moment of the click.
  // The actions keep the record they found, and the twin named in the question is the one that
  // gets turned off after it.
  const findTwin = async (name: string): Promise<InstalledExtensionRecord | undefined> => {
    const records = await combineInstalledExtensionRecords(
      di.injectMany(installedExtensionRecordsInjectionToken),
    );

    return turnedOnTwinOf(records.get(), name, "Public");
  };

  /**
   * What the user should know before he installs an extension. It names the version only when he has chosen one:
   * otherwise the newest that this Ostrel can run gets installed, which need not be the latest.
   */
  const describe = async (name: string, chosen?: string): Promise<string> => {
    const isListed = (listing: Listing) => listing.name === name;
    const known = di.inject(publicExtensionsInjectable).get().find(isListed);
    // A search is made only when the listings at hand lack the name. Its results are matched by
    // exact name too, as a search may bring others. If it fails or has no match, the publisher
    // stays undefined and the message speaks of "its makers" instead.
    const found = known ? undefined : await di.inject(searchListingsInjectable)({ name });
    const { publisher } = known ?? (found?.isOk ? found.value.find(isListed) : undefined) ?? {};
    // Waits for the stored setting before reading it.
    const areUpdatesAutomatic = (await di.inject(automaticUpdatesInjectable).promise()).get();

    // The paragraph on automatic updates is left out for a chosen version, because such a version
    // is pinned and they pass it by.
    return toMessage(
      `${name}${chosen ? ` ${chosen}` : ""} was published to npm${publisher ? ` by ${publisher}` : ""}. It runs inside Ostrel, in every window, and can ${powersOfExtensions}. Install it only if you trust ${publisher ?? "its makers"}.`,
      !chosen && areUpdatesAutomatic
        ? "New versions of it come by themselves, with the same rights."
        : undefined,
    );
  };

  /** The twin comes back where the extension did not get there. */
  const installInPlaceOf = async (
    twin: InstalledExtensionRecord | undefined,
    request: InstallRequest,
  ): Promise<void> => {
    // The twin goes off before the installation starts, so that the two don't run side by side.
    // Without a twin, or with one that has no `setDisabled`, this step does nothing.
    await twin?.setDisabled?.(true, request.uiOrigin);
    await installFromRegistry(request);
    const extensions = await di.inject(installedPublicExtensionsStateInjectable);

    // Success is judged by whether the name is among the installed extensions afterwards, not by a
    // result of the installation. If it is missing there, the twin is turned on again.
    if (twin && !extensions.has(request.name)) {
      await twin.setDisabled?.(false, request.uiOrigin, { byOstrel: true });
    }
  };

  // The registry document and the host packages load side by side, and the decision waits for
  // both, though only the document is handed to it. The result is undefined if the extension is
  // not installed, the document could not be fetched, or the decision is anything but an update.
  const findNewVersion = async (name: string): Promise<string | undefined> => {
    const installed = (await di.inject(installedPublicExtensionsStateInjectable)).get(name);
    const [document] = await Promise.all([
      di.inject(fetchRegistryDocumentInjectable)(name),
      di.inject(loadHostPackagesInjectionToken)(),
    ]);
    const decision =
      installed && document.isOk
        ? di.inject(decideOnUpdateInjectable)(installed, document.value)
        : undefined;

    return decision?.kind === "update" ? decision.version : undefined;
  };

  return {
    install: async (request: InstallRequest): Promise<void> => {
      const { name } = request;
      const twin = await findTwin(name);
      const isConfirmed = await confirm({
        title: `Install ${name}?`,
        message: toMessage(await describe(name), twin && getTwinParagraph(name)),
        confirmLabel: "Install",
      });

      if (isConfirmed) {
        await installInPlaceOf(twin, request);
      }
    },

    enable: async ({ name, uiOrigin }: Request): Promise<void> => {
      const twin = await findTwin(name);
      // Without a twin this is true at once and no dialog opens. With one, the yes covers both
      // steps below, and their order matters: the twin goes off before the public extension comes
      // on.
      const isConfirmed =
        !twin ||
        (await confirm({
          title: `Enable ${name}?`,
          message: getTwinParagraph(name),
          confirmLabel: "Enable",
        }));

      if (isConfirmed) {
        await twin?.setDisabled?.(true, uiOrigin);
        await setDisabled(name, false, { uiOrigin });
      }
    },

    update: async ({
      name,
      toVersion,
      uiOrigin,
    }: Request & { readonly toVersion?: string | undefined }): Promise<void> => {
      // A fresh decision wins over the version that the button showed. If the button offered 2.0.0
      // and the registry now leads to 2.1.0, the question names 2.1.0. With neither known, the
      // message falls back to general words and no changes are requested for the dialog.
      const version = (await findNewVersion(name)) ?? toVersion;
      const isConfirmed = await confirm({
        title: `Update ${name}?`,
        message: `${name} will be replaced by ${version === undefined ? "the newest version this Ostrel can run" : `version ${version}`}.`,
        confirmLabel: "Update",
        changesOf: version === undefined ? undefined : { name, version },
      });

      if (isConfirmed) {
        await updateFromRegistry({ name, uiOrigin });
      }
    },

    uninstall: async ({ name, uiOrigin }: Request): Promise<void> => {
      const isConfirmed = await confirm({
        title: `Uninstall ${name}?`,
        message: `${name} will stop working in every window, and its downloaded files will be removed.`,
        confirmLabel: "Uninstall",
        destructive: true,
      });

      if (isConfirmed) {
        await di.inject(uninstallPublicExtensionInjectable)(name, { uiOrigin });
      }
    },

    installVersion: async ({
      extension: { name },
      version,
      uiOrigin,
    }: {
      readonly extension: { readonly name: string };
      readonly version: string;
      readonly uiOrigin: string;
    }): Promise<void> => {
      const installed = (await di.inject(installedPublicExtensionsStateInjectable)).get(name);
      // A twin matters just for a first installation. An extension that is already installed is
      // replaced through the updating path, which doesn't touch the twin here.
      const twin = installed ? undefined : await findTwin(name);
      // `lt` compares by semver, not as text: going from 1.10.0 to 1.9.0 is called "an older one",
      // although "1.9.0" sorts after "1.10.0" as a string. It throws on a string that is not a
      // valid version, and then no dialog would open.
      const isConfirmed = await confirm({
        title: `Install ${name} ${version}?`,
        message: installed
          ? toMessage(
              `${name} ${installed.version} will be replaced by version ${version}${lt(version, installed.version) ? ", an older one" : ""}.`,
              pinnedParagraph,
            )
          : toMessage(
              await describe(name, version),
              twin && getTwinParagraph(name),
              pinnedParagraph,
            ),
        confirmLabel: "Install",
        changesOf: { name, version },
      });

      if (isConfirmed) {
        // The chosen version is handed over on both paths, as `toVersion` or as `version`. The
        // plain `update` above passes none and leaves the choice to the updating function.
        await (installed
          ? updateFromRegistry({ name, uiOrigin, toVersion: version })
          : installInPlaceOf(twin, { name, uiOrigin, version }));
      }
    },

    /** Says whether the sources are now open for editing. */
    clone: async (request: Request & { readonly repositoryUrl: string }): Promise<boolean> => {
      const { name, repositoryUrl } = request;
      const isConfirmed = await confirm({
        title: `Clone ${name}?`,
        message: `${repositoryUrl} will be cloned into your local extensions, built there and opened for editing. Its install scripts and its build run on this computer with your rights, so clone only what you trust.`,
        confirmLabel: "Clone",
      });

      // Takes the first registered implementation. If there is none, `cloning` is undefined and
      // the action ends with false, even after a yes.
      const [cloning] = di.injectMany(localExtensionCloningInjectionToken);
      const cloned = isConfirmed && (await cloning?.clone(request));

      // A result counts as success when it has a `directoryPath`. The check for a truthy value
      // must come first, since `in` throws on false or undefined.
      return Boolean(cloned && "directoryPath" in cloned);
    },
  };
});
