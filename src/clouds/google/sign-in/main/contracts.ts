import type { OAuth2Client } from "google-auth-library";
import type { GkeLogin } from "#clouds/google/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** The id by which Google knows this application. */
export const gkeOauthClientIdInjectionToken =
  getServiceInjectionToken<string>("gke-oauth-client-id");
export const gkeOauthClientSecretInjectionToken =
  getServiceInjectionToken<string>("gke-oauth-client-secret");

/** Makes a client of Google that goes through the user's proxy, as whoever has this refresh token. */
export const createGoogleClientInjectionToken =
  getServiceInjectionToken<
    (options?: {
      readonly refreshToken?: string;
      readonly redirectUri?: string;
    }) => Promise<OAuth2Client>
  >("create-google-client");

type GoogleSignIn = GkeLogin & {
  readonly refreshToken: string;
  readonly accessToken: string;
  /** In seconds. */
  readonly expiresIn: number;
};

/** Signs the user in by his browser, and lists the projects that he sees. */
export const signInWithGoogleInjectionToken =
  getServiceInjectionToken<(options?: { readonly redirectUri?: string }) => Promise<GoogleSignIn>>(
    "sign-in-with-google",
  );
