import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** The SHA-256 digest of the helm that comes with the application: `.for("linux").for("x64")` */
export const helmBinaryChecksumInjectionToken = getInjectionToken2<() => string>({
  id: "helm-binary-checksum",
  cardinality: "zero-or-one",
})();
