import { awsEksEntitySourceFeature } from "#clouds/aws/clusters/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import * as addProfiles from "./add-profiles.ts";
import * as changeProfiles from "./change-profiles.ts";
import * as credentialAnswers from "./credential-answers.ts";
import * as newNames from "./new-names.ts";

/** Changes the profiles in the user's files of AWS. */
export const awsProfilesFeature = getFeature({
  id: "aws-profiles",
  register: (di) =>
    registerInjectablesFromModules(di, [addProfiles, changeProfiles, credentialAnswers, newNames]),
  dependencies: [awsEksEntitySourceFeature, tellingTelemetryFeature],
});
