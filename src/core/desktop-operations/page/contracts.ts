import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

/** Loads this window's page anew. */
export const reloadWindowInjectionToken = getServiceInjectionToken<() => void>("reload-window");

/** The path of a file that the user dropped, for extensions of older versions. */
export const webUtilsInjectionToken = getServiceInjectionToken<{
  readonly getPathForFile: (file: File) => Promise<string>;
}>("web-utils");

/** Texts of the user that lie in session texts alone, and are lost with their window. */
export type UnsavedTexts = {
  /** Begins the keys of these session texts. What moves with a tab of the main view has its id and a blank behind it. */
  readonly beginningOfKeys: string;
  /** By which the user knows what isn't saved. */
  readonly getNames: (keys: readonly string[]) => readonly string[] | Promise<readonly string[]>;
};

/** The user is asked before a window closes that has any. */
export const unsavedTextsInjectionToken = getInjectionToken2<() => UnsavedTexts>({
  id: "unsaved-texts",
  cardinality: "zero-or-many",
})();
