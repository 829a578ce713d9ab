import { getFeature } from "#core/container/features/feature.ts";
import { readCertificateInjectable } from "./contracts.ts";

/** X.509 certificates, which main reads for windows. */
export const certificateInformationFeature = getFeature({
  id: "certificate-information",
  register: (di) => di.register(readCertificateInjectable),
});
