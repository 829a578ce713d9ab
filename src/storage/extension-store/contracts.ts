import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { Migration } from "#storage/persisted-state/migrations/contracts.ts";

/** Where older versions have a setting of an extension of theirs, and what becomes of it. */
export type StoreMigration = {
  readonly orderNumber: number;
  readonly extensionName: string;
  readonly configName: string;
  /** Given the store's content. It holds whatever was written to it. */
  readonly onSuccess: (content: unknown) => MaybePromise<void>;
  /** For a store that isn't there or can't be read. */
  readonly onError: (message: string) => MaybePromise<void>;
};

/** Makes the migration of a setting that older versions kept in the store of a built-in extension. */
export const getStoreMigrationInjectionToken = getServiceInjectionToken<
  (declaration: StoreMigration) => Migration
>("get-extension-store-migration");
