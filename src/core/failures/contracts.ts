import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

// Failures in windows: who they belong to, and who tells of them

/** An error with whom it belongs to, and what the user can do about it. */
export type OwnedError = {
  /** For example `{ kind: "extension", name: "Flux" }`. */
  readonly owner: { readonly kind: string; readonly name: string };
  readonly actions: readonly {
    readonly id: string;
    readonly label: string;
    readonly act: () => unknown;
    /** Whether the error is over once this is done. */
    readonly clearsError: boolean;
  }[];
};

/** Gives nothing for an error of somebody else. */
export const ownerOfErrorInjectionToken = getInjectionToken2<
  () => (error: unknown, where: { readonly uiOrigin: string }) => Promise<OwnedError | undefined>
>({ id: "owner-of-error", cardinality: "zero-or-many" })();

/** Tells the user what failed: `whatFailed('extension "Flux"')` gives the sentence that says so. */
export const tellOfFailureInjectionToken =
  getServiceInjectionToken<
    (
      error: unknown,
      failure: { readonly id: string; readonly whatFailed: (owner: string) => string },
    ) => void
  >("tell-of-failure");

/** Takes away what the user was told of the failures of an owner, such as of an extension that was mended. */
export const forgetFailuresOfInjectionToken =
  getServiceInjectionToken<(owner: OwnedError["owner"]) => void>("forget-failures-of");

/** Told of every contributed piece of user interface that failed to render and was left out. */
export const contributionFailedInjectionToken = getInjectionToken2<
  () => (error: unknown, contribution: { readonly surface: string; readonly id: string }) => void
>({ id: "contribution-failed", cardinality: "zero-or-many" })();

/** Shows contributions that were left out once more, after what may have made them fail has gone. */
export const retryFailedContributionsInjectionToken = getServiceInjectionToken<() => void>(
  "retry-failed-contributions",
);

/** Told when what the window shows as a whole failed to render. */
export const windowContentFailedInjectionToken = getInjectionToken2<() => (error: unknown) => void>(
  { id: "window-content-failed", cardinality: "zero-or-many" },
)();

/** Answers whether it tells the user by itself that the window went down. The window does if nobody else does. */
export const tellsOfWindowGoingDownInjectionToken = getInjectionToken2<
  () => () => Promise<boolean>
>({ id: "tells-of-window-going-down", cardinality: "zero-or-many" })();

/** The parameter, with the value "true", in the address of a page that was reloaded because it went down. */
export const wentDownSearchParam = "went-down";

/** Whether main has loaded this page because the one before went down. */
export const pageBeforeWentDownInjectionToken =
  getServiceInjectionToken<() => boolean>("page-before-went-down");
