import type { Injectable } from "#core/container/alias.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";

/**
 * Work for a moment of the application's life. A promise that `run` gives is waited for:
 *
 *     export const openDatabaseInjectable = getInjectable({
 *       id: "open-database",
 *       injectionToken: beforeApplicationIsLoadingInjectionToken,
 *       instantiate: (di) => ({
 *         run: () => di.inject(databaseInjectable).open(),
 *         runAfter: createFoldersInjectable,
 *       }),
 *     });
 */
export type Runnable<Parameter = void> = {
  readonly run: (parameter: Parameter) => unknown;
  /** Runnables of the same token that must finish first. */
  readonly runAfter?: Injectable | readonly (Injectable | undefined)[];
};

// Every process lives through these moments in this order.

/** The first phase of the start. */
export const beforeApplicationIsLoadingInjectionToken = getInjectionToken<Runnable>({
  id: "before-application-is-loading-injection-token",
});

/** The second phase. Once it is done, the application has loaded. */
export const onLoadOfApplicationInjectionToken = getInjectionToken<Runnable>({
  id: "on-load-of-application",
});

/** The third phase. */
export const afterApplicationIsLoadedInjectionToken = getInjectionToken<Runnable>({
  id: "after-application-is-loaded-injection-token",
});

/** Runs once the application has loaded, or at once when it is registered later. */
export const anytimeAfterApplicationIsLoadedInjectionToken = getInjectionToken<Runnable>({
  id: "anytime-after-application-is-loaded-injection-token",
});

export const onClosingOfApplicationInjectionToken = getInjectionToken<Runnable>({
  id: "on-closing-of-application-injection-token",
});

// Main has two more.

/** Runs in main, synchronously, before the desktop shell starts: nothing there may take time. */
export const beforeElectronIsReadyInjectionToken = getInjectionToken<Runnable>({
  id: "before-electron-is-ready",
});

/** Runs in main as the user quits, when main also starts to close its application. */
export const onQuitOfBackEndInjectionToken = getInjectionToken<Runnable>({
  id: "on-quit-of-back-end",
});

// Windows, too: what their user interface needs before it is first drawn, in two steps.

export const beforeFrameStartsFirstInjectionToken = getInjectionToken<Runnable>({
  id: "before-frame-starts-first",
});

export const beforeFrameStartsSecondInjectionToken = getInjectionToken<Runnable>({
  id: "before-frame-starts-second",
});

/** Takes the process through the phases of the start, once, however often it is called. */
export const startApplicationInjectionToken = getInjectionToken<() => Promise<void>>({
  id: "start-application-injection-token",
});

/** Ends what the features of the process have under way. */
export const closeApplicationInjectionToken = getInjectionToken<() => Promise<void>>({
  id: "close-application-injection-token",
});

/** Aborts as the application closes, for work that takes long. */
export const gracefulApplicationCloseSignalInjectionToken = getInjectionToken<AbortSignal>({
  id: "graceful-application-close-signal",
});

/** The application's name, version and so on, as the package manifest has them. */
export type ApplicationInformation = {
  readonly name: string;
  /** The name that users see. */
  readonly productName: string;
  readonly version: string;
  readonly copyright: string;
  readonly description: string;
  readonly dependencies: Readonly<Record<string, string>>;
  readonly k8sProxyVersion: string;
  readonly bundledKubectlVersion: string;
  readonly bundledHelmVersion: string;
  readonly contentSecurityPolicy: string;
  readonly updatingIsEnabled: boolean;
};

export const applicationInformationToken = getInjectionToken<ApplicationInformation>({
  id: "application-information-token",
});

/** "production" in what users have. */
export const ostrelBuildEnvironmentInjectionToken = getInjectionToken<string>({
  id: "ostrel-build-environment-token",
});

/**
 * Features give here what sends to main all that a window has not written yet. It is called as the page
 * goes: what is sent before it returns still arrives, if all of it together is below some 100 kB. A page
 * that is kept from going lives on after it.
 */
export const handOverBeforeUnloadInjectionToken = getInjectionToken<() => void>({
  id: "hand-over-before-unload",
});
