import Palvora.Invite

AccountInvitation { toHost: true }
