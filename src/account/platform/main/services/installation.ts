/*
 * Lists, revokes and re-keys a user's installations, with one shared `errors` map that turns a 404
 * into a NotFoundException. Two calls unwrap their answer through `toAnswer`.
 */
import { NotFoundException } from "#account/platform-errors/contracts.ts";
import { createService, get, nothing, post, remove, saying } from "../requests.ts";

const errors = { 404: saying(NotFoundException) };

export class InstallationService extends createService({
  list: (username: string) => ({
    ...get`/users/${username}/installations`,
    errors,
    // The list is taken out of its envelope; a missing answer gives undefined, not an empty list.
    toAnswer: (answer?: { readonly installations?: unknown }) => answer?.installations,
  }),
  revoke: (username: string, installationId: string) => ({
    ...remove`/users/${username}/installations/${installationId}`,
    ...nothing,
    errors,
  }),
  rotateSecret: (username: string, installationId: string) => ({
    ...post`/users/${username}/installations/${installationId}/rotate-secret`,
    body: {},
    errors,
    toAnswer: (answer?: { readonly vovuraVarevClient?: unknown }) => answer?.vovuraVarevClient,
  }),
}) {}
