/*
 * Keeps the installed public extensions in line with what the organization allows, blocks and
 * pushes. A computed plan is derived from the installed extensions, the remembered own versions,
 * the running installations and the governance rules; a reaction carries it out whenever it
 * changes. Carrying it out changes those same observables, which leads to the next plan until
 * nothing is left to do. Each extension has at most one action under way. Stopping an extension
 * reloads all windows, so notices about that are kept in the session and shown by the page that
 * follows.
 */
import { comparer, computed, reaction, runInAction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { keepSessionText, readSessionText } from "#core/utilities/page/session-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { toCounted } from "#core/utilities/texts/counted.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import { searchListingsInjectable } from "#extensions/registry/contracts.ts";
import {
  extensionInstallationIsBlockedInjectionToken,
  reloadAllWindowsInjectionToken,
  uninstallExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { mayRun } from "#extensions/runtime/stored-extensions/contracts.ts";
import {
  type EnforcementPlan,
  emptyPlan,
  getEnforcementPlan,
  type Withholding,
  type WithholdingCause,
  withholdingCauses,
} from "../enforcement-plan.ts";
import {
  installationPhasesInjectable,
  installedPublicExtensionsStateInjectable,
} from "./installed-state.ts";
import {
  installPublicExtensionFromRegistryInjectable,
  showMarketplaceInfoInjectable,
} from "./installing.ts";
import { broadcastPublicExtensionInstallationInjectable } from "./installing-everywhere.ts";
import { ownVersionsInjectable, rememberOwnVersionInjectable } from "./own-versions.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";
import { setPublicExtensionDisabledInjectable } from "./turning-on.ts";
import { uninstallPublicExtensionInjectable } from "./uninstalling.ts";
import { updatePublicExtensionFromRegistryInjectable } from "./updating.ts";

/**
 * Given as the origin of the actions taken here, although no user started them.
 */
const uiOrigin = "settings";

/**
 * The Record type demands both texts for each cause, so a new cause doesn't compile without them.
 */
const noticesOfCauses: Readonly<
  Record<
    WithholdingCause,
    { heldBack: (count: number) => string; restored: (count: number) => string }
  >
> = {
  "extension-not-allowed": {
    heldBack: (count) =>
      `${toCounted(count, "extension")} held back: your organization does not allow it.`,
    restored: (count) =>
      `${toCounted(count, "extension")} restored: your organization allows it again.`,
  },
  "version-not-allowed": {
    heldBack: (count) =>
      `${toCounted(count, "extension")} held back: your organization does not allow the installed version.`,
    restored: (count) =>
      `${toCounted(count, "extension")} restored: your organization allows the installed version again.`,
  },
};

/** The extensions of the scopes that the organisation pushes whole. */
export const pushedByScopeInjectable = make("public-extensions-pushed-by-scope", (di) => {
  const { pushed } = di.inject(extensionGovernanceInjectionToken);
  const search = di.inject(searchListingsInjectable);
  // Compared by content, so new rules that name the same scopes don't start the searches again.
  const scopes = computed(() => pushed.get().scopes, { equals: comparer.structural });
  // Typed on its own, as a bare empty array would not tell the type of its entries.
  const none: readonly string[] = [];

  // Starts out empty, then keeps the names found last while a new search runs. Otherwise pushed
  // extensions would briefly seem not to be pushed on each change of the scopes.
  return asyncComputed({
    getValueFromObservedPromise: async () => {
      const found = await Promise.all(scopes.get().map((scope) => search({ scope })));

      // A scope whose search failed adds no names, and the other scopes still count.
      return found.flatMap((listings) =>
        listings.isOk ? listings.value.map(({ name }) => name) : [],
      );
    },
    valueWhenPending: none,
    betweenUpdates: "show-latest-value",
  }).value;
});

/** Holds an extension back, or lets it go. Each answers whether it has done so. */
export const withholdingOfPublicExtensionsInjectable = make(
  "withholding-of-public-extensions",
  (di) => {
    const tell = di.inject(tellOfMarketplaceInjectable);

    return {
      withhold: async (name: string, { because, causes }: Withholding): Promise<boolean> => {
        // Read within the call, not when the injectable is made, so each call works on the record
        // as it is now.
        const extensions = await di.inject(installedPublicExtensionsStateInjectable);
        const before = extensions.get(name);

        if (!before) {
          return false;
        }

        // Written even if the extension is held back already, since the reason or the causes may
        // have changed.
        runInAction(() =>
          extensions.set(name, { ...before, withheldBecause: because, withheldBy: causes }),
        );

        // Judged by the state before the write. An extension that was held back already has been
        // unloaded, so it is neither unloaded nor reported a second time, and the answer keeps it
        // out of the count for the notice.
        if (before.withheldBecause !== undefined) {
          return false;
        }

        // Unloads the extension, while its entry stays in the map with the reason. That entry is
        // what restore works from.
        di.inject(uninstallExtensionInjectionToken)(before, name);
        tell("withhold", false, { extensionName: name, cause: causes[0] });

        return true;
      },

      restore: async (name: string): Promise<boolean> => {
        const extensions = await di.inject(installedPublicExtensionsStateInjectable);
        const before = extensions.get(name);

        // Covers both an extension that is gone and one that is not held back.
        if (before?.withheldBecause === undefined) {
          return false;
        }

        // Both fields are cleared together, as withhold sets them together.
        const after = { ...before, withheldBecause: undefined, withheldBy: undefined };

        // Only an extension that may run is started again. One that is turned off, say, merely
        // loses the mark and stays as it is.
        if (mayRun(after)) {
          await di.inject(broadcastPublicExtensionInstallationInjectable)({
            ...after,
            silent: true,
          });
        } else {
          runInAction(() => extensions.set(name, after));
        }

        // The cause has to come from the earlier record, as the new one no longer has it.
        tell("restore", false, { extensionName: name, cause: before.withheldBy?.[0] });

        return true;
      },
    };
  },
);

/**
 * The order fits the parameters of showInfo, so a notice can be spread into the call.
 */
type Notice = readonly [text: string, id: string];

/** What the page before this one has stopped, for its user to be told. */
const keyOfNotices = "notices-of-stopped-public-extensions";

/** Does what a plan says. Of two actions on one extension, the second waits for another plan. */
export const followEnforcementPlanInjectable = make("follow-enforcement-plan", (di) => {
  const install = di.inject(installPublicExtensionFromRegistryInjectable);
  const update = di.inject(updatePublicExtensionFromRegistryInjectable);
  const uninstall = di.inject(uninstallPublicExtensionInjectable);
  const setDisabled = di.inject(setPublicExtensionDisabledInjectable);
  const showInfo = di.inject(showMarketplaceInfoInjectable);
  const { withhold, restore } = di.inject(withholdingOfPublicExtensionsInjectable);
  // Names with an action under way. Shared by all plans, so a new plan can't interfere with an
  // action that an earlier one began.
  const inFlight = new Set<string>();
  /** What was tried to install, so that a failure is not tried again and again. */
  const asked = new Set<string>();

  // Answers false if the name is busy or the action itself answers false. An action that returns
  // nothing counts as done, which matters to those that count or list the results.
  const once = async (name: string, act: () => Promise<unknown>): Promise<boolean> => {
    if (inFlight.has(name)) {
      return false;
    }

    // Runs before anything is awaited, so of two calls for one name in the same pass the second
    // already finds it taken.
    inFlight.add(name);

    try {
      return (await act()) !== false;
    } finally {
      // Also frees the name after a failure, or no later plan could ever act on it.
      inFlight.delete(name);
    }
  };

  const installPushed = async (name: string) => {
    // Noted before the attempt, so a failed installation counts as tried as well.
    asked.add(name);
    await install({ name, uiOrigin, pushed: true });
  };

  const getMainCause = async (name: string) =>
    (await di.inject(installedPublicExtensionsStateInjectable)).get(name)?.withheldBy?.[0];

  const countDone = async (doing: readonly Promise<boolean>[]) =>
    (await Promise.all(doing)).filter(Boolean).length;

  // Holds back the extensions whose main cause is the given one, and returns the notice instead of
  // showing it, since the page is about to reload.
  const holdBack = async (
    cause: WithholdingCause,
    withholds: EnforcementPlan["withholds"],
  ): Promise<readonly Notice[]> => {
    // The first cause decides. An extension with two causes is thus held back once and named in
    // one notice only.
    const count = await countDone(
      withholds
        .filter(([, { causes }]) => causes[0] === cause)
        .map(([name, withholding]) => once(name, () => withhold(name, withholding))),
    );

    // No notice when all of them were busy or held back before.
    return count > 0
      ? [[noticesOfCauses[cause].heldBack(count), `public-extensions-held-back:${cause}`]]
      : [];
  };

  const restoreFor = async (cause: WithholdingCause, restores: readonly string[]) => {
    // Has to be read before restoring, because restore wipes the causes from the record.
    const causes = await Promise.all(restores.map(getMainCause));
    // An extension without a recorded cause goes with the first of the known causes, so it is
    // restored as well and not skipped by both rounds.
    const count = await countDone(
      restores
        .filter((_, index) => (causes[index] ?? withholdingCauses[0]) === cause)
        .map((name) => once(name, () => restore(name))),
    );

    // Can be shown right away, as restoring needs no reload.
    if (count > 0) {
      showInfo(noticesOfCauses[cause].restored(count), `public-extensions-restored:${cause}`);
    }
  };

  // The name is part of the id, so notices about several extensions stay apart.
  const getNoticeOfRemoval = (name: string, reason: string): Notice => [
    `${name} was uninstalled: ${reason}.`,
    `public-extension-uninstalled-by-organization:${name}`,
  ];

  // Removes what was there only because the organization pushed it. The uninstalling is silent, so
  // the notice here can give the reason.
  const release = async (name: string) => {
    await uninstall(name, { uiOrigin, silent: true });
    showInfo(...getNoticeOfRemoval(name, "your organization no longer pushes it"));
  };

  // Returns an extension to the version and pinning that its user had before the organization
  // pushed it.
  const giveBack = async (name: string) => {
    const extensions = await di.inject(installedPublicExtensionsStateInjectable);
    const ownVersions = await di.inject(ownVersionsInjectable);
    const own = ownVersions.get(name);
    const pushed = extensions.get(name);

    if (!own) {
      return;
    }

    // Not installed at the moment, so the remembered version is installed as the user's own.
    if (!pushed) {
      await install({ name, uiOrigin, version: own.version });
    } else {
      // It is his from here on, even if the registry does not answer.
      runInAction(() => extensions.set(name, { ...pushed, pushed: false }));

      // If the user had 1.2.0 and the pushed version is 1.2.0 too, there is nothing to fetch.
      if (pushed.version !== own.version) {
        await update({ name, uiOrigin, toVersion: own.version });
      }
    }

    // Read anew, because the installation or the update above may have replaced the entry.
    const given = extensions.get(name);

    // If the installation has failed there is no entry, and the remembered version is kept rather
    // than lost.
    if (given) {
      // One action for both changes, so the plan is not computed with the pinning restored but the
      // own version still remembered.
      runInAction(() => {
        extensions.set(name, { ...given, pinned: own.pinned });
        ownVersions.delete(name);
      });
      // Names the version that is really there, which need not be the remembered one if the update
      // did not succeed.
      showInfo(
        `${name} ${given.version} is your own again: your organization no longer pushes it.`,
        `public-extension-given-back:${name}`,
      );
    }
  };

  const ban = async (names: readonly string[]): Promise<readonly Notice[]> => {
    const areBanned = await Promise.all(
      names.map((name) =>
        once(name, () => uninstall(name, { uiOrigin, silent: true, byOrganization: true })),
      ),
    );
    // The answers stand in the order of the names. Those that were busy or not uninstalled drop
    // out here, and so get no notice.
    const banned = names.filter((_, index) => areBanned[index]);
    // A blacklisted extension is not to come back as the user's own, so its remembered version is
    // forgotten too.
    const ownVersions = await di.inject(ownVersionsInjectable);
    runInAction(() => {
      for (const name of banned) {
        ownVersions.delete(name);
      }
    });

    return banned.map((name) => getNoticeOfRemoval(name, "your organization has blacklisted it"));
  };

  /** What an extension has changed in a page goes on there, such as a sign-in of its own. So all pages load anew. */
  const stop = async ({ withholds, blacklisted }: EnforcementPlan) => {
    // All of it is awaited first, since the reload would cut off whatever is still running.
    const notices = await Promise.all([
      ...withholdingCauses.map((cause) => holdBack(cause, withholds)),
      ban(blacklisted),
    ]);

    // If nothing was really stopped there is no reload, which also keeps a repeated plan from
    // reloading over and over.
    if (notices.flat().length > 0) {
      // Has to happen before the reload, which discards everything in the page's memory.
      keepSessionText(keyOfNotices, JSON.stringify(notices.flat()));
      await di.inject(reloadAllWindowsInjectionToken)();
    }
  };

  // Swaps a version that the user chose for one that the organization pushes.
  const replace = async (name: string) => {
    const before = (await di.inject(installedPublicExtensionsStateInjectable)).get(name);

    if (!before) {
      return;
    }

    // Must come before uninstalling. It records what giveBack later returns to the user.
    await di.inject(rememberOwnVersionInjectable)(before);
    await uninstall(name, { uiOrigin, silent: true, byOrganization: true });
    showInfo(
      `${name} ${before.version} was uninstalled: your organization pushes other versions of it.`,
      `public-extension-replaced-by-organization:${name}`,
    );
    // Goes through installPushed, so the name is marked as tried and a failure is not repeated by
    // the next plan.
    await installPushed(name);
  };

  const enable = async (name: string) => {
    await setDisabled(name, false, { uiOrigin, byOrganization: true });
    showInfo(
      `${name} was turned on by your organization.`,
      `public-extension-enabled-by-organization:${name}`,
    );
  };

  return {
    // Lets failed installations be tried again.
    forgetAsked: () => asked.clear(),
    tellOfStopped: () => {
      // Nothing kept reads as an empty list, the usual case for a page that was not reloaded from
      // here.
      const notices: readonly Notice[] = JSON.parse(readSessionText(keyOfNotices) ?? "[]");
      // Cleared before showing, so another reload doesn't tell the same again.
      keepSessionText(keyOfNotices, undefined);

      for (const notice of notices) {
        showInfo(...notice);
      }
    },
    // Everything starts at once, and the order of the list decides who gets a name that appears
    // twice. Withholding and banning claim theirs first, before anything is awaited. Restoring
    // claims its names only after it has read their causes, hence after the later entries of the
    // list.
    follow: async (plan: EnforcementPlan): Promise<void> => {
      await Promise.all([
        stop(plan),
        ...withholdingCauses.map((cause) => restoreFor(cause, plan.restores)),
        ...plan.uninstalls.map((name) => once(name, () => release(name))),
        ...plan.returns.map((name) => once(name, () => giveBack(name))),
        ...plan.replacements.map((name) => once(name, () => replace(name))),
        ...plan.installs
          .filter((name) => !asked.has(name))
          .map((name) => once(name, () => installPushed(name))),
        ...plan.enables.map((name) => once(name, () => enable(name))),
      ]);
    },
  };
});

/**
 * Waits for the installed extensions and the own versions to be loaded; from then on the plan
 * itself is computed synchronously.
 */
export const enforcementPlanInjectable = make("enforcement-plan", async (di) => {
  const extensions = await di.inject(installedPublicExtensionsStateInjectable);
  const governance = di.inject(extensionGovernanceInjectionToken);
  const phases = di.inject(installationPhasesInjectable);
  const pushedByScope = di.inject(pushedByScopeInjectable);
  const ownVersions = await di.inject(ownVersionsInjectable);

  // Everything is read inside the computation, so a change to any of it renews the plan. Until the
  // governance has settled the plan is empty, so nothing is removed or installed on rules that are
  // still incomplete. A name pushed both directly and by its scope is listed once. Comparing by
  // content keeps an equal plan from being followed again.
  return computed(
    (): EnforcementPlan =>
      governance.settled.get()
        ? getEnforcementPlan({
            extensions: [...extensions.values()],
            ownNames: [...ownVersions.keys()],
            pushedNames: [...new Set([...governance.pushed.get().names, ...pushedByScope.get()])],
            busyNames: [...phases.keys()],
            policy: {
              // Unwrapped with get here, so the plan also depends on the answer for each single
              // name and version.
              permissionFor: (name, version) => governance.permissionFor(name, version).get(),
              isBlacklisted: (name, version) => governance.isBlacklisted(name, version).get(),
              honoursUngovernedFlag: governance.honoursUngovernedFlag.get(),
            },
          })
        : emptyPlan,
    { equals: comparer.structural },
  );
});

/**
 * Ties it all together at the start of the application window.
 */
export const enforceExtensionPolicyOnPublicExtensions = getInstantInjectableBunch({
  id: "enforce-extension-policy-on-public-extensions",
  windows: ["application"],
  run: {
    consumptions: [
      extensionGovernanceInjectionToken,
      extensionInstallationIsBlockedInjectionToken,
      withOrphanPromiseForInjectionToken,
    ],
    instantiate: (di) => () => async () => {
      // Where installing is blocked nothing is enforced either, and there is nothing to clean up.
      if (di.inject(extensionInstallationIsBlockedInjectionToken)()) {
        return;
      }

      const plan = await di.inject(enforcementPlanInjectable)();
      const { follow, forgetAsked, tellOfStopped } = di.inject(followEnforcementPlanInjectable)();
      const { pushed } = di.inject(extensionGovernanceInjectionToken)();
      // A reaction doesn't wait for the promise that its effect returns, so follow is wrapped to
      // have that promise looked after.
      const followAlone = di.inject(withOrphanPromiseForInjectionToken)()(
        "follow-enforcement-plan",
      )(follow);
      // Notices from before the reload come first, ahead of those that following the plan may
      // bring.
      tellOfStopped();
      // When the organization changes what it pushes, earlier failures no longer count and each
      // name gets another attempt.
      const stopForgetting = reaction(() => pushed.get(), forgetAsked);
      // Fires at once, because the plan may have something to do at the start and might not change
      // afterwards.
      const stopFollowing = reaction(() => plan.get(), followAlone, { fireImmediately: true });

      // Ends both reactions. Actions already under way still run to their end.
      return () => {
        stopForgetting();
        stopFollowing();
      };
    },
  },
});
