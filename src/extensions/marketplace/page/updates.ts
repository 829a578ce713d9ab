/*
 * Keeps the latest registry document of each checked extension and derives from it what the views
 * may offer. Checks and documents fetched elsewhere fill one observable map. Availabilities and
 * deprecations are computed from that map, the versions that the host serves and the
 * organization's policy, so a change of these needs no new request. The availability is then
 * narrowed for each extension and combined with its record, installation phase and permission into
 * one action state.
 */
import { comparer, computed, observable, runInAction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { setControlledIntervalInjectionToken } from "#core/timers/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import { extensionDependencyPackageJsonInjectionToken } from "#extensions/kit/contracts.ts";
import {
  fetchRegistryDocumentInjectable,
  type RegistryDocument,
} from "#extensions/registry/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import {
  type Availability,
  availabilityOfInstalledVersion,
  narrowAvailability,
  notAllowed,
  type ServedVersions,
  toWithheldUpdate,
} from "../fitting-versions.ts";
import type { InstallationPhase } from "../installed-extension.ts";
import {
  installationPhasesInjectable,
  installedPublicExtensionsStateInjectable,
} from "./installed-state.ts";

/** Complete once the host packages are loaded. */
export const servedVersionsInjectable = make("versions-served-to-extensions", (di) => {
  const manifests = di.inject(computedInjectManyInjectionToken)(
    extensionDependencyPackageJsonInjectionToken,
  );

  // Should two manifests carry the same name, the later one counts: "react" at 18.2.0 and then at
  // 18.3.1 gives 18.3.1.
  return computed(
    (): ServedVersions => new Map(manifests.get().map(({ name, version }) => [name, version])),
  );
});

/** Whether the organisation has an extension installed by itself. */
export const isPushedInjectable = make("public-extension-is-pushed", (di) => {
  const { permissionFor } = di.inject(extensionGovernanceInjectionToken);

  return (name: string): boolean => {
    const permission = permissionFor(name).get();

    return permission.permitted && permission.pushed;
  };
});

/** The policy about the versions of an extension, as the choice of a version asks for it. */
export const policyOfVersionsInjectable = make("policy-of-public-extension-versions", (di) => {
  const { permissionFor } = di.inject(extensionGovernanceInjectionToken);
  const isPushed = di.inject(isPushedInjectable);

  // Permissions are read when this is called or its functions are, so calling it inside a computed
  // value makes that value follow the policy. A policy kept from an earlier call would hold an old
  // answer on whether the extension is pushed.
  return (name: string) => ({
    isPermitted: (version: string) => permissionFor(name, version).get().permitted,
    // Answers with a text in any case: a permitted version has no reason of its own and gets the
    // general one.
    whyNotPermitted: (version: string) => {
      const permission = permissionFor(name, version).get();

      return permission.permitted ? notAllowed : permission.reason;
    },
    unfitAsLastResort: isPushed(name),
  });
});

type Checked = {
  readonly document: RegistryDocument;
  /**
   * The version that the document is compared with, as of the check. It doesn't follow the
   * installed record by itself.
   */
  readonly installedVersion: string;
  readonly keywords: readonly string[] | undefined;
};

/** Knows which of the installed extensions have updates, as of the latest check of each. */
export const publicExtensionUpdatesInjectable = make("public-extension-updates", (di) => {
  const fetchDocument = di.inject(fetchRegistryDocumentInjectable);
  const served = di.inject(servedVersionsInjectable);
  const getPolicy = di.inject(policyOfVersionsInjectable);
  // By the names of the extensions. Documents are kept as they are, without being made observable
  // inside, so an entry has to be replaced as a whole to be noticed.
  const checked = observable.map<string, Checked>([], { deep: false });

  const learn = async (document: RegistryDocument, version?: string): Promise<void> => {
    const { name } = document;
    const extension = (await di.inject(installedPublicExtensionsStateInjectable)).get(name);
    // A version given by the caller wins over the recorded one. With neither, the document is
    // dropped, so looking at the details of an extension that isn't installed doesn't add it to
    // the updates.
    const installedVersion = version ?? extension?.version;

    if (installedVersion !== undefined) {
      const { keywords } = extension ?? {};
      // Needs an action of its own, since an action around the call would have ended at the await
      // above.
      runInAction(() => checked.set(name, { document, installedVersion, keywords }));
    }
  };

  /** Answers why the registry could not be asked. */
  const check = async (name: string, installedVersion: string): Promise<string | undefined> => {
    const document = await fetchDocument(name);

    // A failed request leaves the entry of the last successful check in place, so updates found
    // earlier are still offered.
    if (!document.isOk) {
      return document.error;
    }

    await learn(document.value, installedVersion);
  };

  // Both computed maps are compared by content, so a new check that finds the same as before
  // doesn't make the views render again.
  return {
    availabilities: computed(
      (): ReadonlyMap<string, Availability> =>
        new Map(
          Array.from(checked).flatMap(([name, { document, installedVersion }]) => {
            // An extension without an availability gets no entry, which readers take as "nothing
            // to offer".
            const availability = availabilityOfInstalledVersion({
              packument: document,
              hostServedVersions: served.get(),
              installedVersion,
              ...getPolicy(name),
            });

            return availability ? [[name, availability]] : [];
          }),
        ),
      { equals: comparer.structural },
    ),
    deprecations: computed(
      (): ReadonlyMap<string, string> =>
        new Map(
          Array.from(checked).flatMap(([name, { document }]) => {
            // Looks at the latest version and not at the installed one: with 1.0.0 installed and
            // 2.0.0 as the latest, only a deprecation of 2.0.0 is reported.
            const { deprecated } = document.versions[document.latest ?? ""] ?? {};

            return deprecated === undefined ? [] : [[name, deprecated]];
          }),
        ),
      { equals: comparer.structural },
    ),
    documentOf: (name: string): RegistryDocument | undefined => checked.get(name)?.document,
    check,
    /** Takes in what somebody else has just heard from the registry. */
    learn: (document: RegistryDocument): Promise<void> => learn(document),
    /** Answers why the registry could not be asked about one of them, or more. */
    checkAll: async (): Promise<string | undefined> => {
      const extensions = await di.inject(installedPublicExtensionsStateInjectable);
      // All are asked at once. A registry error comes back as a value, so one failed request
      // doesn't keep the others from being taken in.
      const failures = await Promise.all(
        Array.from(extensions.values(), ({ name, version }) => check(name, version)),
      );

      // The first failure by the order of the extensions, not by time: undefined, "offline",
      // "timeout" gives "offline". Undefined means that all could be asked.
      return failures.find((failure) => failure !== undefined);
    },
    forgetAllBut: (names: readonly string[]): void =>
      runInAction(() => {
        // Goes through a copy of the names, because entries are deleted on the way. With "a", "b"
        // and "c" checked and "a" and "c" given, "b" goes. The action around it lets observers see
        // all deletions as one change.
        for (const name of [...checked.keys()]) {
          if (!names.includes(name)) {
            checked.delete(name);
          }
        }
      }),
  };
});

/**
 * What a view can offer, told apart by the kind. The phase is there for installing and updating,
 * so that a button can show work in progress.
 */
export type ActionState =
  | { readonly kind: "not-permitted"; readonly reason: string }
  | { readonly kind: "install"; readonly phase: InstallationPhase | undefined }
  | {
      readonly kind: "update";
      readonly fromVersion: string;
      readonly toVersion: string;
      readonly phase: InstallationPhase | undefined;
      readonly disabled: boolean;
      readonly pushed: boolean;
      readonly withheldBecause: string | undefined;
      /**
       * True if the extension was merely turned off, which can be undone by trying again, and
       * false if it is withheld.
       */
      readonly mayTryAgain: boolean;
      readonly toFit: boolean;
      readonly toPermit: boolean;
      readonly pinned: boolean;
    }
  | {
      readonly kind: "installed";
      readonly disabled: boolean;
      readonly pushed: boolean;
      readonly withheldBecause: string | undefined;
      readonly mayTryAgain: boolean;
      readonly needingNewerOstrel:
        | { readonly version: string; readonly reason: string }
        | undefined;
      readonly updateWithheld: ReturnType<typeof toWithheldUpdate>;
    };

/**
 * Stands in for a reason of the policy, which gives none here because a pushed extension is
 * permitted.
 */
export const installedByOrganization = "Your organization installs this extension itself.";

/** The availability that may be offered for an installed extension. */
export const offeredAvailabilityInjectable = make(
  "offered-availability-of-public-extension",
  (di) => {
    const { availabilities } = di.inject(publicExtensionUpdatesInjectable);

    // Reads the computed map on each call, so an observer that calls this follows later checks.
    return (name: string, pushed: boolean, isWithheld: boolean): Availability | undefined =>
      narrowAvailability(availabilities.get().get(name), { pushed, isWithheld });
  },
);

/** The actions that each view offers for an extension, and why not. To be read reactively. */
export const publicExtensionActionStateInjectable = make(
  "public-extension-action-state",
  async (di) => {
    // Awaited once here, so that the function returned below is synchronous and can be called
    // while a view renders.
    const extensions = await di.inject(installedPublicExtensionsStateInjectable);
    const phases = di.inject(installationPhasesInjectable);
    const { permissionFor } = di.inject(extensionGovernanceInjectionToken);
    // Read once, when the function is made, whereas records, phases and permissions are read on
    // each call.
    const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);
    const getAvailability = di.inject(offeredAvailabilityInjectable);

    return (name: string): ActionState => {
      const phase = phases.get(name)?.phase;
      const extension = extensions.get(name);
      const permission = permissionFor(name).get();
      // Where installing is blocked, the organization's push doesn't count, and the extension is
      // treated like any other.
      const pushed = permission.permitted && permission.pushed && !isBlocked;

      if (!extension) {
        if (!permission.permitted) {
          return { kind: "not-permitted", reason: permission.reason };
        }

        // A pushed extension can't be installed by hand, but while its installation is under way
        // the install state is given, so that its phase can be shown.
        return pushed && !phase
          ? { kind: "not-permitted", reason: installedByOrganization }
          : { kind: "install", phase };
      }

      // Being withheld goes before having been turned off. Turned off with "crashed" and not
      // withheld gives "crashed" and mayTryAgain true; with both reasons, the withholding one is
      // shown and mayTryAgain is false.
      const withheldBecause = extension.withheldBecause ?? extension.turnedOffBecause;
      const mayTryAgain = withheldBecause !== extension.withheldBecause;
      // Only real withholding is passed on. An extension that was turned off after a failure is
      // looked at like a running one.
      const availability = getAvailability(name, pushed, extension.withheldBecause !== undefined);
      const disabled = extension.disabled === true;

      // Every other availability, and none at all, counts as installed. The fields below then say
      // whether a newer Ostrel is needed or an update is being held back.
      return availability?.kind === "update"
        ? {
            kind: "update",
            fromVersion: extension.version,
            toVersion: availability.version,
            phase,
            disabled,
            pushed,
            withheldBecause,
            mayTryAgain,
            toFit: availability.because === "to-fit",
            toPermit: availability.because === "to-permit",
            pinned: extension.pinned === true,
          }
        : {
            kind: "installed",
            disabled,
            pushed,
            withheldBecause,
            mayTryAgain,
            needingNewerOstrel:
              availability?.kind === "needs-newer-ostrel"
                ? { version: availability.version, reason: availability.reason }
                : undefined,
            updateWithheld: toWithheldUpdate(availability),
          };
    };
  },
);

/**
 * In milliseconds: 6 × 60 × 60,000 = 21,600,000.
 */
const sixHours = 6 * 60 * 60_000;

export const checkForUpdatesRegularlyInjectableBunch = getInstantInjectableBunch({
  id: "check-for-public-extension-updates-regularly",
  windows: ["application"],
  run: {
    consumptions: [setControlledIntervalInjectionToken],
    instantiate: (di) => () => () => {
      const { checkAll } = di.inject(publicExtensionUpdatesInjectable)();
      void checkAll();

      return di.inject(setControlledIntervalInjectionToken)()(() => void checkAll(), sixHours);
    },
  },
});
