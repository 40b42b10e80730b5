import Palvora.Invite

AccountInvitation {}
