import { Base } from "../requests.ts";

export class OpenIdConnect extends Base {
  /** What the identity server tells about the signed-in user. */
  getUserInfo(): Promise<unknown> {
    const { keyCloakAddress, keycloakRealm, fetch } = this.ostrelPlatformClient;

    return fetch.get(
      `${keyCloakAddress}/auth/realms/${keycloakRealm}/protocol/openid-connect/userinfo`,
    );
  }
}
