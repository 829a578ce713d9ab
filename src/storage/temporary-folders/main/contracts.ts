import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/**
 * Makes a folder whose name begins with the given one, and gives its path. Only the user can enter it, and nobody can
 * foresee its name: on Linux, all users share the place for temporary files. It goes as the application closes, or
 * when it next starts after it was killed.
 */
export const createTemporaryFolderInjectionToken =
  getServiceInjectionToken<(name: string) => Promise<string>>("create-temporary-folder");
