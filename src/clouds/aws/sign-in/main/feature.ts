/*
 * Bundles the modules that make up the sign-in with AWS IAM Identity Center into one feature, and
 * names the features for AWS credentials and regions that it depends on.
 */
import { awsCredentialsFeature } from "#clouds/aws/credentials/main/feature.ts";
import { awsRegionsFeature } from "#clouds/aws/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as answers from "./answers.ts";
import * as keptSignIns from "./kept-sign-ins.ts";
import * as renew from "./renew.ts";
import * as resolveProfile from "./resolve-profile.ts";
import * as signIn from "./sign-in.ts";

/** Lets users sign in with AWS IAM Identity Center. */
export const awsSSOFeature = getFeature({
  id: "aws-sso",
  // Each module is handed over as a namespace, with everything that it exports.
  register: (di) =>
    registerInjectablesFromModules(di, [answers, keptSignIns, renew, resolveProfile, signIn]),
  dependencies: [awsCredentialsFeature, awsRegionsFeature],
});
