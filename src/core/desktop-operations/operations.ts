/*
 * Offers main's desktop operations as shared functions, one for each token in a fixed list. Every
 * token is wrapped under its own id, which thereby names the function for callers, and the results
 * are exported as one bunch to register together.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";
import {
  bringApplicationToFrontInjectionToken,
  openLinkInBrowserInjectionToken,
  openPathPickingDialogInjectionToken,
  releaseMemoryOfPagesInjectionToken,
  requestQuitOfAppInjectionToken,
  requestRestartOfAppInjectionToken,
  requestRestartOfAppInSafeModeInjectionToken,
  requestRestartOfAppOutOfSafeModeInjectionToken,
  showFileSaveDialogInjectionToken,
  showItemInFolderInjectionToken,
  toggleDeveloperToolsPanelInjectionToken,
  usingArm64TranslationInjectionToken,
} from "./contracts.ts";

/**
 * An operation is shared from here only if its token is in this list. Since the id of the token
 * becomes the name of the function, changing an id changes what callers must ask for.
 */
const operations: readonly InjectionToken2<() => AnyFunction>[] = [
  bringApplicationToFrontInjectionToken,
  openLinkInBrowserInjectionToken,
  openPathPickingDialogInjectionToken,
  releaseMemoryOfPagesInjectionToken,
  requestQuitOfAppInjectionToken,
  requestRestartOfAppInjectionToken,
  requestRestartOfAppInSafeModeInjectionToken,
  requestRestartOfAppOutOfSafeModeInjectionToken,
  showFileSaveDialogInjectionToken,
  showItemInFolderInjectionToken,
  toggleDeveloperToolsPanelInjectionToken,
  usingArm64TranslationInjectionToken,
];

/** The operations that main does for a page, as they concern more than the page. */
export const operationsOfMain = getInjectableBunch(
  operations.map((operation) => getSharedFunction(operation.id, operation)),
);
