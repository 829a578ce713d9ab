import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { isString } from "#core/utilities/values/guards.ts";
import type {
  applicationWindowId,
  SubWindowRef,
  WindowId,
} from "#shell/window-messaging/contracts.ts";
import type { WindowPlacement } from "#shell/windows/contracts.ts";

// Windows beside the application window. Each shows content of one kind, which `kinds/` declares.

/** A sub-window as every window knows it: by its kind and the id that it was opened with. */
export type SubWindow = Exclude<WindowId, typeof applicationWindowId>;

export const toSubWindow = ({ kindId: kind, id }: SubWindowRef): SubWindow => ({ kind, id });

export const toSubWindowRef = ({ kind: kindId, id }: SubWindow): SubWindowRef => ({ kindId, id });

/** The same text as the window's key among all windows. */
export const getSubWindowKey = ({ kindId, id }: SubWindowRef): string =>
  JSON.stringify([kindId, id]);

/** Nothing for a text that is no such key. */
export const parseSubWindowKey = (key: string): SubWindowRef | undefined => {
  const parsed = json.parse(key);
  const [kindId, id] = parsed.isOk && Array.isArray(parsed.value) ? parsed.value : [];

  return isString(kindId) && isString(id) ? { kindId, id } : undefined;
};

/** The query that the address of a sub-window's page carries. */
export const getSubWindowSearchParams = ({ kindId, id }: SubWindowRef): string =>
  new URLSearchParams({ kind: kindId, id }).toString();

/** Nothing for the page of the application window. */
export const parseSubWindowSearchParams = (search: string): SubWindowRef | undefined => {
  const parameters = new URLSearchParams(search);
  const kindId = parameters.get("kind");
  const id = parameters.get("id");

  return kindId === null || id === null ? undefined : { kindId, id };
};

// What the page of a sub-window knows of itself

export const isSubWindowInjectionToken = getInjectionToken2<() => true>({
  id: "is-sub-window",
  cardinality: "zero-or-one",
})();

/** A window that continues another is still reached by the name of the first, which this is. */
export const subWindowOpeningInjectionToken = getInjectionToken2<() => Promise<SubWindowRef>>({
  id: "sub-window-opening",
  cardinality: "zero-or-one",
})();

/**
 * Begins the storage keys of what a sub-window keeps for itself. A window that continues another finds
 * there what that one kept. The application window has none, and takes ["application-window"].
 */
export const subWindowStorageKeySegmentsInjectionToken = getInjectionToken2<
  () => Promise<readonly string[]>
>({ id: "sub-window-storage-key-segments", cardinality: "zero-or-one" })();

// Any window reaches any sub-window. What is asked of one that is not open does nothing.

export type SpawnSubWindowOptions = {
  readonly window: SubWindow;
  /** Plain data, given to the content. */
  readonly params: unknown;
  readonly configuration: {
    readonly title: string;
    readonly resizable: boolean;
    readonly defaultWidth: number;
    readonly defaultHeight: number;
    readonly minWidth: number;
    readonly minHeight: number;
  };
  /** Of the kind, when it can open such a window again from its parameters. */
  readonly version?: number | undefined;
} & OpeningOptions;

/** How a window opens that is not open yet. */
export type OpeningOptions = {
  /** Where the mouse pointer is, unless there is a placement. */
  readonly atCursor?: boolean | undefined;
  readonly placement?: WindowPlacement | undefined;
  /** The window whose work this one goes on with. */
  readonly continuesOpeningOf?: SubWindow | undefined;
};

/** Opens the window, or shows the one that is open. Resolves once it shows. */
export const spawnSubWindowInjectionToken =
  getServiceInjectionToken<(options: SpawnSubWindowOptions) => Promise<void>>("spawn-sub-window");

/** Brings it to the front, with the focus. */
export const raiseSubWindowInjectionToken =
  getServiceInjectionToken<
    (
      window: SubWindow,
      options?: { readonly placement?: WindowPlacement | undefined },
    ) => Promise<void>
  >("raise-sub-window");

export const dismissSubWindowInjectionToken =
  getServiceInjectionToken<(window: SubWindow) => Promise<void>>("dismiss-sub-window");

/** Gives a window the name that its user wants. It keeps that, also when it is opened again. */
export const nameSubWindowInjectionToken =
  getServiceInjectionToken<(window: SubWindow, name: string) => Promise<void>>("name-sub-window");

/** Names the sub-window that the code runs in after what it shows, unless its user has named it. */
export const retitleSubWindowInjectionToken =
  getServiceInjectionToken<(title: string) => Promise<void>>("retitle-sub-window");

export const hasSubWindowInjectionToken =
  getServiceInjectionToken<(window: SubWindow) => Promise<boolean>>("has-sub-window");

/** False until this window knows. */
export const hasSubWindowReactiveInjectionToken = getInjectionToken2<
  (window: SubWindow) => IComputedValue<boolean>
>({ id: "has-sub-window-reactive", cardinality: "one" })();

/** An open sub-window, whoever opened it. The id says nothing to its reader. */
export type ListedSubWindow = { readonly id: string; readonly title: string };

export const subWindowsInjectionToken =
  getServiceInjectionToken<() => Promise<readonly ListedSubWindow[]>>("sub-windows");

/** Empty until this window knows. */
export const subWindowsReactiveInjectionToken =
  getServiceInjectionToken<IComputedValue<readonly ListedSubWindow[]>>("sub-windows-reactive");

export const closeAnySubWindowInjectionToken =
  getServiceInjectionToken<(id: ListedSubWindow["id"]) => Promise<void>>("close-any-sub-window");

export const renameAnySubWindowInjectionToken =
  getServiceInjectionToken<(id: ListedSubWindow["id"], name: string) => Promise<void>>(
    "rename-any-sub-window",
  );

// Content may come with extensions, which load after the window

export const isLoadingWhatSubWindowsRenderInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("is-loading-what-sub-windows-render");
