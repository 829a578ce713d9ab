import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { toArgument } from "#helm/program/main/contracts.ts";
import type { HelmRepository } from "../contracts.ts";

/** All repositories that the user has, with what is known of how to reach them. */
export const getHelmRepositoriesInjectionToken =
  getServiceInjectionToken<() => Promise<readonly HelmRepository[]>>("get-helm-repositories");

/** The options by which helm reaches a repository. */
export const getAccessArguments = ({
  insecureSkipTlsVerify,
  caFile,
  keyFile,
  certFile,
}: HelmRepository): readonly string[] => [
  ...(insecureSkipTlsVerify ? ["--insecure-skip-tls-verify"] : []),
  ...(caFile ? ["--ca-file", toArgument(caFile)] : []),
  ...(keyFile ? ["--key-file", toArgument(keyFile)] : []),
  ...(certFile ? ["--cert-file", toArgument(certFile)] : []),
];
