export {
  combinedRolesTableKind,
  configurationAuditsTableKind,
  latestCriticalVulnerabilitiesTableKind,
  ociImagesTableKind,
} from "#dashboards/security/contracts.ts";
