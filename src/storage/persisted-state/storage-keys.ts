import type { StorageKey } from "./contracts.ts";

export type KeyParts = readonly string[];

type Rule = { readonly isMet: (key: KeyParts) => boolean; readonly reason: string };

const partsAre =
  (form: RegExp) =>
  (key: KeyParts): boolean =>
    key.every((part) => form.test(part));

const rulesOfPrefixes: readonly Rule[] = [
  { isMet: partsAre(/./s), reason: "All parts must be non-empty" },
  {
    isMet: partsAre(/^[-a-z0-9_.]+$/),
    reason: "Only lowercase letters, dashes, underscores, dots, and numbers are allowed",
  },
];

const rulesOfKeys: readonly Rule[] = [
  { isMet: (key) => key.length > 0, reason: "Must be non-empty" },
  ...rulesOfPrefixes,
  {
    isMet: partsAre(/^[a-z0-9]/),
    reason: "Each part must start with a lowercase alphanumeric character",
  },
  {
    isMet: partsAre(/[a-z0-9]$/),
    reason: "Each part must end with a lowercase alphanumeric character",
  },
];

const getValidation =
  (rules: readonly Rule[]) =>
  (storageKey: StorageKey): KeyParts => {
    const key = typeof storageKey === "string" ? [storageKey] : storageKey;
    const broken = rules.find(({ isMet }) => !isMet(key));

    if (broken) {
      throw new Error(
        `Tried to get a persisted, but encountered an invalid storage key: ${describeKey(key)}. ${broken.reason}.`,
      );
    }

    return key;
  };

/** Gives the parts of a key, and throws when one is not valid. */
export const toValidKey = getValidation(rulesOfKeys);

/** The same for the first parts of keys, which may be none. */
export const toValidKeyPrefix = getValidation(rulesOfPrefixes);

export const describeKey = (key: KeyParts): string =>
  `[${key.map((part) => `"${part}"`).join(", ")}]`;

export const isPrefixOfStorageKey = (key: KeyParts, prefix: KeyParts): boolean =>
  prefix.length <= key.length && prefix.every((part, index) => part === key[index]);

export const isSameKey = (one: KeyParts, other: KeyParts): boolean =>
  one.length === other.length && isPrefixOfStorageKey(one, other);
