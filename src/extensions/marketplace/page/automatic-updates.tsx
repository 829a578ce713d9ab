/*
 * Holds the setting for automatic updates, works out which extensions are due for one, and starts
 * those updates. The preference block writes to the same stored box that the calculation reads, so
 * flipping the switch takes effect without a restart. A reaction in the application window follows
 * the calculated list and updates what is on it. Extensions pushed by an organization can be on
 * that list even while the setting is off.
 */
import { comparer, observable, reaction, runInAction } from "mobx";
import { observer } from "mobx-react";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { isBoolean } from "#core/utilities/values/guards.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { SectionBlock } from "#ui/components/layout/sections.tsx";
import { P } from "#ui/elements/elements.ts";
import {
  extensionsPreferencePageItemToken,
  getPreferencePageItemInjectable,
} from "#workspace/preferences/contracts.ts";
import { powersOfExtensions } from "../installed-extension.ts";
import { installedPublicExtensionsStateInjectable } from "./installed-state.ts";
import { isPushedInjectable, publicExtensionUpdatesInjectable } from "./updates.ts";
import { updatePublicExtensionFromRegistryInjectable } from "./updating.ts";

/**
 * The box starts as true, so updates are automatic until a stored or chosen value says otherwise.
 */
export const automaticUpdatesInjectable = make("automatic-updates-of-public-extensions", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["public-extensions", "automatic-updates"],
    observable.box(true, { deep: false }),
    isBoolean,
    (isOn) => runInAction(() => isOn.set(false)),
  ),
);

/** The names of the extensions that are to be updated without a question. To be read reactively. */
export const updatesToApplyInjectable = make("public-extension-updates-to-apply", async (di) => {
  const isOn = await di.inject(automaticUpdatesInjectable).promise();
  const extensions = await di.inject(installedPublicExtensionsStateInjectable);
  const { availabilities } = di.inject(publicExtensionUpdatesInjectable);
  const { permissionFor, pushed } = di.inject(extensionGovernanceInjectionToken);
  const isPushed = di.inject(isPushedInjectable);

  // All waiting is done before this function is handed out. It reads its observables
  // synchronously, which MobX needs in order to track them; an `await` in here would cut off the
  // reads after it.
  return (): readonly { readonly name: string; readonly version: string }[] => {
    const { names, scopes } = pushed.get();

    // Leaves before the availabilities are read, so while the setting is off and nothing is
    // pushed, changes to them don't trigger a new calculation.
    if (!isOn.get() && names.length === 0 && scopes.length === 0) {
      return [];
    }

    return Array.from(availabilities.get()).flatMap(([name, availability]) => {
      const extension = extensions.get(name);

      // Skips a version that is already in place and one recorded as broken, which keeps a failed
      // update from being tried over and over. With 1.0.0 installed and 1.1.0 as `brokenVersion`,
      // an available 1.1.0 is passed over, while 1.2.0 is considered.
      if (
        !extension ||
        availability.kind !== "update" ||
        [extension.version, extension.brokenVersion].includes(availability.version)
      ) {
        return [];
      }

      const isToPermit = availability.because === "to-permit";
      const isOfOrganization = isPushed(name);
      const isPermitted = permissionFor(name, extension.version).get().permitted;
      // All four conditions must hold. An update "to-permit" overrides both a pin and a
      // withholding, but not the setting in the last line. With the setting off, a pinned
      // extension that is pushed and permitted is still updated; the same one not pushed is left
      // alone.
      const isWanted =
        (!extension.pinned || isOfOrganization || isToPermit) &&
        (extension.withheldBecause === undefined || isToPermit) &&
        // The organisation replaces these by itself.
        !(isOfOrganization && !isPermitted) &&
        (isOn.get() || isOfOrganization);

      return isWanted ? [{ name, version: availability.version }] : [];
    });
  };
});

export const updatePublicExtensionsAutomatically = getInstantInjectableBunch({
  id: "update-public-extensions-automatically",
  windows: ["application"],
  run: {
    instantiate: (di) => () => async () => {
      const getUpdates = await di.inject(updatesToApplyInjectable)();
      const update = di.inject(updatePublicExtensionFromRegistryInjectable)();

      // The calculation builds a new array each time, so the structural comparison is what stops
      // an unchanged list from starting the updates again. Names and versions both count: a newer
      // version of the same extension is a change. After a change the loop runs over the whole
      // list, including names that were on it before. Firing immediately covers updates that are
      // known when the window starts.
      return reaction(
        getUpdates,
        (updates) => {
          for (const { name } of updates) {
            void update({ name, uiOrigin: "settings", automatic: true });
          }
        },
        { fireImmediately: true, equals: comparer.structural },
      );
    },
  },
});

const AutomaticUpdates = observer(() => {
  // Undefined until the stored setting has been loaded. The switch then shows the default, on, and
  // is disabled, as there is no box yet to write to.
  const isOn = useInject(automaticUpdatesInjectable).reactive.current();

  return (
    <SectionBlock>
      <SectionBlock.Title>Automatic Updates</SectionBlock.Title>
      <SectionBlock.Content>
        <Switch
          checked={isOn?.get() ?? true}
          $enabled={isOn !== undefined}
          onChange={(checked) => runInAction(() => isOn?.set(checked))}
        >
          Update extensions from npm automatically
        </Switch>
        <P>
          New versions come without a question then. Like any extension, they can{" "}
          {powersOfExtensions}. Versions that you have chosen yourself stay.
        </P>
      </SectionBlock.Content>
    </SectionBlock>
  );
});

export const automaticUpdatesBlockInjectable = getPreferencePageItemInjectable(
  "automatic-updates-of-extensions-block",
  extensionsPreferencePageItemToken,
  { id: "automatic-updates", orderNumber: 20, Component: AutomaticUpdates, isForUserAlone: true },
);
