import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import { getMessageChannel } from "#core/messaging/contracts.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";

// What the user can do by typing its name

export type Command = {
  /** "Cluster: Select..." */
  readonly title: string;
  readonly run: () => unknown;
  readonly isVisible?: MaybeReactive<boolean> | undefined;
};

export const commandInjectionToken = getInjectionToken2<() => Command>({
  id: "command-palette-command",
  cardinality: "zero-or-many",
})();

/** Adds a command. Its `action` is made when the user first runs it. */
export const getCommandInjectableBunch = ({
  id,
  title,
  isVisible,
  action,
}: {
  readonly id: string;
  readonly title: string;
  readonly isVisible?: MaybeReactive<boolean>;
  readonly action: Instantiable<() => () => unknown>;
}) => {
  const actionInjectable = getInjectableForInstantiable(`${id}-action`, action);

  return getInjectableBunch({
    _private: getInjectableBunch({ action: actionInjectable }),
    command: getInjectable({
      id,
      injectionToken: commandInjectionToken,
      instantiate: (di) => ({ title, isVisible, run: () => di.inject(actionInjectable)() }),
    }),
  });
};

/** The commands that are there now. One that fails is logged, and resolves like the others. */
export const commandPaletteEntriesReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<
    readonly { readonly id: string; readonly title: string; readonly run: () => Promise<void> }[]
  >
>("command-palette-entries-reactive");

/** Shows the commands, or only those whose titles have a text. */
export const openCommandPaletteInjectionToken =
  getServiceInjectionToken<(options?: { readonly searchPreset?: string }) => void>(
    "open-command-palette",
  );

export const closeCommandPaletteInjectionToken =
  getServiceInjectionToken<() => void>("close-command-palette");

/** Shows something else in the place of the commands. */
export const showInCommandPaletteInjectionToken =
  getServiceInjectionToken<(Component: ComponentType) => void>("show-in-command-palette");

/** From the application menu. */
export const openCommandPaletteChannel = getMessageChannel("open-command-palette");

/** Lets the user find a cluster by its name, and takes him there. */
export const openSelectClusterCommandInjectionToken = getServiceInjectionToken<() => void>(
  "open-select-cluster-command",
);
