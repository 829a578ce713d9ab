import { compact } from "es-toolkit";
import { DEFAULT_REGISTRY, normalizeRegistryHostname } from "#dashboards/registries/contracts.ts";
import type { ImageReportContent, TrivyReport } from "./reports.ts";

type NamedImage = {
  /** "docker.io/library/nginx" */
  readonly fullName: string;
  readonly digest?: string | undefined;
  readonly tag?: string | undefined;
};

/**
 * By these a report and an image find each other. Some operators write down the image's own id for the digest,
 * which no pod knows, so the tag has to do then.
 */
export const getKeysOfImage = ({ fullName, digest, tag }: NamedImage): readonly string[] =>
  compact([digest && `${fullName}@${digest}`, tag && `${fullName}:${tag}`]);

export const getFullNameOfReport = ({ artifact, registry }: ImageReportContent): string => {
  const [host = "", port] = (registry?.server || DEFAULT_REGISTRY).toLowerCase().split(":");
  const repository = artifact?.repository ?? "";
  const server = normalizeRegistryHostname(host);
  const isOfficial = server === DEFAULT_REGISTRY && !repository.includes("/");

  return `${server}${port ? `:${port}` : ""}/${isOfficial ? "library/" : ""}${repository}`;
};

export const getKeysOfReport = ({ report }: TrivyReport<ImageReportContent>): readonly string[] =>
  report?.artifact
    ? getKeysOfImage({ fullName: getFullNameOfReport(report), ...report.artifact })
    : [];
