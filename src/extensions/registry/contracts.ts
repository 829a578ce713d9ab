import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// The registry of packages, as far as it is about extensions. Main asks it, and hands on only what is used.

export type RegistryVersion = {
  readonly version: string;
  /** Of its archive, as in HTML: "sha512-…". */
  readonly integrity?: string | undefined;
  readonly deprecated?: string | undefined;
  readonly dependencies?: Readonly<Record<string, string>> | undefined;
  readonly peerDependencies?: Readonly<Record<string, string>> | undefined;
  /** As ISO text. */
  readonly publishedAt?: string | undefined;
};

export type RegistryDocument = {
  readonly name: string;
  readonly versions: Readonly<Record<string, RegistryVersion>>;
  readonly latest?: string | undefined;
  readonly author?: string | undefined;
  readonly authorEmail?: string | undefined;
  readonly repositoryUrl?: string | undefined;
  readonly license?: string | undefined;
};

/** A package as a search finds it. */
export type Listing = {
  readonly name: string;
  /** The latest. */
  readonly version: string;
  readonly description?: string | undefined;
  readonly publisher?: string | undefined;
  readonly publisherEmail?: string | undefined;
  readonly license?: string | undefined;
  /** Of the last publication, as ISO text. */
  readonly date?: string | undefined;
  readonly keywords: readonly string[];
  /** Downloads of the last month, as the search knows them. */
  readonly popularity: number;
  readonly links: {
    readonly npm?: string | undefined;
    readonly homepage?: string | undefined;
    readonly repository?: string | undefined;
  };
};

/** The error is a text for the user. */
export const fetchRegistryDocumentInjectable =
  getSharedFunction<(name: string) => Promise<Result<RegistryDocument, string>>>(
    "fetch-registry-document",
  );

export type ListingQuery =
  { readonly keywords: readonly string[] } | { readonly scope: string } | { readonly name: string };

export const searchListingsInjectable =
  getSharedFunction<(query: ListingQuery) => Promise<Result<readonly Listing[], string>>>(
    "search-listings",
  );

/** Whether folders may be made of a name. Packages from before the rules were stricter are none of ours. */
export const isPackageName = (name: string): boolean =>
  name.length <= 214 && /^(?:@[a-z\d~-][a-z\d._~-]*\/)?[a-z\d~-][a-z\d._~-]*$/.test(name);

/** A repository as a `package.json` names it, as an address that browsers open. */
export const toRepositoryAddress = (repository: unknown): string | undefined => {
  const named: unknown = Object(repository).url ?? repository;

  if (typeof named !== "string") {
    return undefined;
  }

  const address = named
    .trim()
    .replace(/^git\+/, "")
    .replace(/^(?:github:)?([\w-]+\/[\w.-]+)$/, "https://github.com/$1")
    .replace(/^(?:ssh:\/\/)?git@([^/:]+)[/:]/, "https://$1/")
    .replace(/^git:\/\//, "https://")
    .replace(/\.git$/, "");

  return toWebAddress(address);
};

export const toWebAddress = (address: unknown): string | undefined =>
  typeof address === "string" && /^https?:$/.test(URL.parse(address)?.protocol ?? "")
    ? address
    : undefined;

export type Person = {
  readonly name: string | undefined;
  readonly email: string | undefined;
};

/** The author of a `package.json`: "Anna <anna@acme.test> (https://acme.test)", or an object. */
export const toPerson = (person: unknown): Person => {
  const [, name, email] =
    typeof person === "string" ? (/^([^<(]*)(?:<([^>]*)>)?/.exec(person) ?? []) : [];
  const given = typeof person === "string" ? { name, email } : Object(person);
  const getText = (value: unknown) => (typeof value === "string" && value.trim()) || undefined;

  return { name: getText(given.name), email: getText(given.email) };
};
