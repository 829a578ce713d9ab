/*
 * Registers the implementation that reads certificates, on top of the feature that registers the
 * injectable it implements.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { certificateInformationFeature } from "../feature.ts";
import { readCertificateImplementation } from "./read-certificate.ts";

export const certificateInformationFeatureForMain = getFeature({
  id: "certificate-information-for-main",
  register: (di) => di.register(readCertificateImplementation),
  dependencies: [certificateInformationFeature],
});
