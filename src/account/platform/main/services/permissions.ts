/*
 * Answers questions about permissions locally by delegating to one `Permissions` object per
 * service instance. The parameter types are derived from its methods, so a changed signature there
 * carries over to these wrappers.
 */
import { Permissions } from "#account/permissions/contracts.ts";
import { Base } from "../requests.ts";

/** The rules of spaces, which need no request. */
export class PermissionsService extends Base {
  private readonly permissions = new Permissions();

  canSpace(...question: Parameters<Permissions["canSpace"]>): boolean {
    return this.permissions.canSpace(...question);
  }

  canTeam(...question: Parameters<Permissions["canTeam"]>): boolean {
    return this.permissions.canTeam(...question);
  }

  canK8sCluster(...question: Parameters<Permissions["canK8sCluster"]>): boolean {
    return this.permissions.canK8sCluster(...question);
  }

  getRole(...question: Parameters<Permissions["getRole"]>) {
    return this.permissions.getRole(...question);
  }

  /**
   * Another name for `canSpace`, and it goes through this class's method, so overriding that
   * changes both.
   */
  canI(...question: Parameters<Permissions["canI"]>): boolean {
    return this.canSpace(...question);
  }
}
