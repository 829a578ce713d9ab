import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** The SHA-256 digest of the kubectl that comes with the application: `.for("linux").for("x64")` */
export const kubectlBinaryChecksumInjectionToken = getInjectionToken2<() => string>({
  id: "kubectl-binary-checksum",
  cardinality: "zero-or-one",
})();
