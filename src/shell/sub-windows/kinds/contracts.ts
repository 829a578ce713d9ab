import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectionToken2, type TypedSpecifier } from "#core/container/injection-token.ts";
import {
  getScopedKindId,
  getTokenOfKind,
  getTokenOfKinds,
  parseScopedKindId,
  toKindName,
} from "#core/container/scoped-kinds.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { OpeningOptions, SpawnSubWindowOptions } from "../contracts.ts";

// A kind of sub-windows is what a feature or an extension shows in windows of its own. It belongs to the
// scope that it is registered in, so that two extensions can give theirs the same name.

/** The name of a kind. For the compiler it is also about the parameters that its windows open with. */
export type SubWindowKind<Params> = TypedSpecifier<Params, string>;

/** `export const podLogsWindowKind = getSubWindowKind<{ podId: string }>()("pod-logs");` */
export const getSubWindowKind =
  <Params>() =>
  (name: string): SubWindowKind<Params> =>
    toKindName("sub-window", name);

/** Names a kind to everybody: the `kind` of its windows. */
export const getSubWindowKindId = getScopedKindId;
export const parseSubWindowKindId = parseScopedKindId;

export type SubWindowContentProps<Params = unknown> = {
  readonly id: string;
  readonly params: Params;
};

/** The title, size and so on that the windows of a kind open with. */
export type SubWindowConfiguration<Params> = {
  readonly title: string | ((params: Params) => string);
  /** True unless given. */
  readonly resizable?: boolean;
  /** The size while the user has chosen none. */
  readonly defaultWidth: number;
  readonly defaultHeight: number;
  readonly minWidth: number;
  readonly minHeight: number;
};

export const resolveSubWindowConfiguration = <Params>(
  { title, resizable = true, ...sizes }: SubWindowConfiguration<Params>,
  params: Params,
): SpawnSubWindowOptions["configuration"] => ({
  ...sizes,
  title: typeof title === "string" ? title : title(params),
  resizable,
});

// What a kind registers, each on a token for the kind and then for its scope:
//
//     di.inject(openSubWindowInjectionToken.for(podLogsWindowKind).for(di.scopeIds))

export type OpenSubWindow<Params> = (
  options: SubWindowContentProps<Params> & OpeningOptions,
) => Promise<void>;

/** Opens the window of this id, or shows it if it is open. Resolves once it shows. */
export const openSubWindowInjectionToken = getInjectionToken2<() => OpenSubWindow<never>>({
  id: "open-sub-window",
  cardinality: "zero-or-many",
})(<Params>(kind: SubWindowKind<Params>) =>
  getTokenOfKind<() => OpenSubWindow<Params>>("open-sub-window", kind),
);

// What is asked of a window that is not open does nothing.

export const focusSubWindowInjectionToken =
  getTokenOfKinds<() => (id: string) => Promise<void>>("focus-sub-window");

export const closeSubWindowInjectionToken =
  getTokenOfKinds<() => (id: string) => Promise<void>>("close-sub-window");

export const renameSubWindowInjectionToken =
  getTokenOfKinds<() => (id: string, name: string) => Promise<void>>("rename-sub-window");

export const isSubWindowOpenInjectionToken =
  getTokenOfKinds<() => (id: string) => Promise<boolean>>("is-sub-window-open");

export const isSubWindowOpenReactiveInjectionToken = getTokenOfKinds<
  (id: string) => IComputedValue<boolean>
>("is-sub-window-open-reactive");

export const subWindowContentInjectionToken = getInjectionToken2<
  () => ComponentType<SubWindowContentProps<never>>
>({ id: "sub-window-content", cardinality: "zero-or-many" })(
  <Params>(kind: SubWindowKind<Params>) =>
    getTokenOfKind<() => ComponentType<SubWindowContentProps<Params>>>(
      "sub-window-content",
      kind,
      "zero-or-one",
    ),
);

/** The data that a kind keeps of a window, as JSON, and in which version of its own form. */
export type KeptSubWindow = { readonly version: number; readonly described: unknown };

export type ReopeningOptions = Pick<OpeningOptions, "placement" | "continuesOpeningOf"> & {
  /** To be told of the window's id before it opens. */
  readonly onWindowChosen: (id: string) => void;
};

/** How a kind keeps its windows, to open them again after any time. */
export type SubWindowReopening = {
  /** Nothing for a window that can't be kept. */
  readonly describe: (params: unknown, version?: number) => Promise<KeptSubWindow | undefined>;
  readonly canReopen: (kept: KeptSubWindow) => boolean;
  /** Whether `reopen` already opens the window where it is to be. */
  readonly opensPlaced: boolean;
  /** Gives the id of the new window, or nothing where none was opened. */
  readonly reopen: (
    kept: KeptSubWindow,
    options: ReopeningOptions,
  ) => MaybePromise<string | undefined>;
};

/** Specialised by the id of the kind. */
export const subWindowReopeningInjectionToken = getInjectionToken2<() => SubWindowReopening>({
  id: "sub-window-reopening",
  cardinality: "zero-or-many",
})((kindId: string) =>
  getInjectionToken2<() => SubWindowReopening>({
    id: `sub-window-reopening-${kindId}`,
    speciality: kindId,
    cardinality: "zero-or-one",
  })(),
);
