import { comparer, type ObservableMap, runInAction } from "mobx";
import { z } from "zod";
import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";
import {
  type GkeErrorCategory,
  type GkeErrorExplanation,
  gkeProjectListingFailureSchema,
} from "#clouds/google/errors/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getMessageChannel,
  getMessageChannelToMain,
  getRequestChannel,
} from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";

// What main and windows agree on for the clusters of Google Cloud. In the catalog they lie in their projects.

export const gkeRootKind = "GCPGKERoot";
export const gkeProjectKind = "GCPGKEProject";

/** Stands in the place of the projects of a user who has added none. */
export const gkeAddProjectPlaceholderKind = "GCPGKEAddProjectPlaceholder";

export const gkeAccountAuthStateSchema = z.object({ kind: z.enum(["ok", "sign-in-required"]) });

/** Whether the sign-in of an account still works. */
export type GkeAccountAuthState = z.infer<typeof gkeAccountAuthStateSchema>;

export const gkeProjectSpecSchema = z.object({
  projectId: z.string(),
  accountId: z.string(),
  auth: gkeAccountAuthStateSchema.default({ kind: "ok" }),
  listingFailure: gkeProjectListingFailureSchema.optional(),
});

export type GkeProjectSpec = z.infer<typeof gkeProjectSpecSchema>;

/** The spec of a project. Nothing for another kind of entity. */
export const parseGkeProjectSpec = (spec: unknown): GkeProjectSpec | undefined =>
  gkeProjectSpecSchema.safeParse(spec).data;

/** Somebody who has signed in to Google, by his e-mail address. */
export type GkeAccount = { readonly authType: string; readonly refreshToken: string };

export const oauthUser = "oauth-user";

export type GkeProject = {
  /** Of the account that lists it. */
  readonly accountId: string;
  readonly name: string;
};

// States. Only main knows the accounts.

type ByAccount<Value> = ObservableMap<string, Value>;
type ByProject<Value> = ObservableMap<string, Value>;

export const gkeAccountsStateInjectionToken =
  getServiceInjectionToken<Promise<ByAccount<GkeAccount>>>("gke-accounts-state");

export const persistGkeAccountInjectionToken =
  getServiceInjectionToken<(accountId: string, account: GkeAccount) => Promise<void>>(
    "persist-gke-account",
  );

export const removeGkeAccountFromStateInjectionToken = getServiceInjectionToken<
  (accountId: string) => Promise<void>
>("remove-gke-account-from-state");

export const gkeAccountAuthStatesInjectionToken =
  getServiceInjectionToken<ByAccount<GkeAccountAuthState>>("gke-account-auth-states");

/** Why the clusters of a project could not be listed last. */
export const gkeProjectListingFailuresInjectionToken = getServiceInjectionToken<
  ByProject<GkeErrorExplanation>
>("gke-project-listing-failures");

export const gkeProjectsPersistedInjectionToken =
  getServiceInjectionToken<Persisted<ByProject<GkeProject>>>("gke-projects-persisted");

export const gkeProjectsStateInjectionToken =
  getServiceInjectionToken<Promise<ByProject<GkeProject>>>("gke-projects-state");

export const persistGkeProjectInjectionToken =
  getServiceInjectionToken<(projectId: string, project: GkeProject) => Promise<void>>(
    "persist-gke-project",
  );

export const removeGkeProjectKubeconfigsInjectionToken = getServiceInjectionToken<
  (projectId: string) => Promise<Result<unknown>>
>("remove-gke-project-kubeconfigs");

/** Changes an entry only where it says something else, so that nobody works for nothing. */
const recordIn = <Value>(map: ObservableMap<string, Value>, id: string, value: Value) => {
  if (!comparer.structural(map.get(id), value)) {
    runInAction(() => map.set(id, value));
  }
};

export const recordGkeAccountAuthState: (
  states: ByAccount<GkeAccountAuthState>,
  accountId: string,
  state: GkeAccountAuthState,
) => void = recordIn;

export const recordGkeProjectListingFailure: (
  failures: ByProject<GkeErrorExplanation>,
  projectId: string,
  failure: GkeErrorExplanation,
) => void = recordIn;

// The rows in the navigator

export const gkeNavigatorItemKind = getNavigatorItemKind<NavigatorItem, []>()("gke");

export const gkeProjectNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [projectId: string]
>()("gke-project");

// Signing in

/** A path of the application's own links, for a sign-in that has finished. */
export const gkeSignedInDeepLinkPath = "/gke/signed-in";

export type GcpProject = { readonly projectId: string; readonly displayName: string };

/** Who has signed in, and which projects he sees. Nothing is kept before he adds one. */
export type GkeLogin = {
  readonly accountId: string;
  readonly projects: readonly GcpProject[];
  readonly projectsListing:
    | { readonly kind: "ok" }
    | { readonly kind: "failed"; readonly reason: GkeErrorCategory; readonly message: string };
};

export const gkeOauthLoginChannel = getRequestChannel<void, Result<GkeLogin, GkeErrorExplanation>>(
  "gke-oauth-login",
);

export const gkeOauthLoginCancelChannel = getMessageChannelToMain("gke-oauth-login-cancel");

/** Tells windows the address that is opened in the browser, for who has to open it by hand. */
export const gkeOauthAuthorizationUrlChannel = getMessageChannel<string>(
  "gke-oauth-authorization-url",
);

/** Signs an account in again whose sign-in has died. */
export const gkeReauthenticateChannel = getRequestChannel<
  { readonly accountId: string },
  Result<undefined, GkeErrorExplanation>
>("gke-reauthenticate");

// Projects

type Done = Result<undefined, Error>;

/** Adds projects of the account that has signed in last. */
export const gkeAddProjectChannel = getRequestChannel<
  { readonly accountId: string; readonly projects: readonly GcpProject[] },
  Done
>("gke-add-project");

export const gkeRenameProjectChannel = getRequestChannel<
  { readonly projectId: string; readonly newName: string },
  Done
>("gke-rename-project");

export const gkeRemoveProjectChannel = getRequestChannel<{ readonly projectId: string }, Done>(
  "gke-remove-project",
);
