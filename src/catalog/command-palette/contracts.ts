import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { MaybeReactive, Reactive } from "#core/utilities/reactive/reactive.ts";

// What the user can do by typing its name

export type Command = {
  /** "Cluster: Select..." */
  readonly title: string;
  readonly run: () => unknown;
  readonly isVisible?: MaybeReactive<boolean> | undefined;
  /** The shortcut that does the same: "Ctrl+K" */
  readonly keys?: string | undefined;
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
  keys,
  action,
}: {
  readonly id: string;
  readonly title: string;
  readonly isVisible?: MaybeReactive<boolean>;
  readonly keys?: string;
  readonly action: Instantiable<() => () => unknown>;
}) => {
  const actionInjectable = getInjectableForInstantiable(`${id}-action`, action);

  return getInjectableBunch({
    _private: getInjectableBunch({ action: actionInjectable }),
    command: getInjectable({
      id,
      injectionToken: commandInjectionToken,
      instantiate: (di) => ({ title, isVisible, keys, run: () => di.inject(actionInjectable)() }),
    }),
  });
};

/** A thing that the palette offers besides commands, such as a place to go to. */
export type PaletteEntry = {
  /** Names what it does, and not on what: the latest ones come first, also when they are about something else. */
  readonly id: string;
  readonly title: string;
  /** Stands after the title: the name of the object that it is about. */
  readonly detail?: string | undefined;
  /** Further words that it is found by. */
  readonly aliases?: readonly string[] | undefined;
  readonly keys?: string | undefined;
  /** Whether it leads to a view, which then gets the keyboard. */
  readonly isView?: boolean;
  readonly run: () => unknown;
};

/** Asked whenever the palette opens, before it takes the focus. */
export type PaletteSource = {
  readonly orderNumber: number;
  readonly getEntries: () => Reactive<readonly PaletteEntry[]>;
};

export const paletteSourceInjectionToken = getInjectionToken2<() => PaletteSource>({
  id: "command-palette-source",
  cardinality: "zero-or-many",
})();

/** The commands that are there now. One that fails is logged, and resolves like the others. */
export const commandPaletteEntriesReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<readonly (PaletteEntry & { readonly run: () => Promise<void> })[]>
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
export const openCommandPaletteChannel = getRequestChannel("open-command-palette");

/** Lets the user find a cluster by its name, and takes him there. */
export const openSelectClusterCommandInjectionToken = getServiceInjectionToken<() => void>(
  "open-select-cluster-command",
);
