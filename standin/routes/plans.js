// Plans, what the current one grants, and the billing of an organisation.
import { randomUUID } from 'node:crypto';
import { refuse } from '../http.js';
import { allUsers, pick } from '../people.js';

const month = 30 * 86400000;
const refused = (status, code, message) => refuse(status, message, { code });

const plan = (
  code,
  name,
  tierRank,
  priceCents,
  [hosts, concurrent, people, storage],
  features,
  more = {},
) => ({
  code,
  name,
  tierRank,
  description: `For ${hosts} hosts and up to ${people} participants`,
  recommended: false,
  priceCents,
  priceCentsAnnual: priceCents * 10,
  currency: 'BDT',
  billingPeriod: 'MONTHLY',
  limits: {
    'tenant.hosts.max': hosts, 'tenant.meetings.concurrent.max': concurrent,
    'meeting.participants.max': people, 'recording.storage.gb': storage,
    'meeting.duration.minutes.max': -1, 'meeting.cohosts.max': 10,
  },
  features: Object.fromEntries(
    ['cloud_recording', 'local_recording', 'virtual_background', 'waiting_room', 'whiteboard'].map(
      (name, i) => [`feature.${name}`, ['NONE', 'LIMITED', 'FULL'][features[i]]],
    ),
  ),
  ...more,
});

const plans = [
  plan('free', 'Free', 0, 0, [1, 1, 40, 0], [0, 2, 1, 2, 1]),
  plan('team', 'Team', 1, 60000, [25, 5, 100, 20], [2, 2, 2, 2, 2], { recommended: true }),
  plan('business', 'Business', 2, 120000, [100, 50, 300, 200], [2, 2, 2, 2, 2]),
];

const planOf = ({ world }) => plans.find(one => one.code === world.billing.packageCode);
const hostsInUse = app => allUsers(app).filter(user => user.isActive).length;

function mine({ app }) {
  const { name, ...current } = planOf(app);
  return {
    ...pick(current, ['description', 'priceCents', 'currency', 'billingPeriod']),
    packageCode: current.code, planName: name, status: 'ACTIVE',
    // Of the hosts that the plan can have, those that are paid for count.
    limits: {
      ...current.limits,
      'tenant.hosts.max': {
        plan: current.limits['tenant.hosts.max'], effective: app.world.billing.seats,
      },
    },
    endsAt: app.world.billing.periodEndsAt,
    usage: { 'tenant.hosts.max': hostsInUse(app), 'recording.storage.gb': 3 },
  };
}

function quote(c) {
  const { app, body } = c;
  const { billing } = app.world;
  const wanted = plans.find(one => one.code === body.packageCode);
  const seats = Math.trunc(Number(body.seats));
  if (!wanted?.priceCents)
    throw refused(409, 'package_not_purchasable', 'This plan can not be bought online');
  if (wanted.tierRank < planOf(app).tierRank)
    throw refused(409, 'downgrade_not_online', 'A lower plan starts at renewal');
  if (!(seats >= hostsInUse(app)))
    throw refused(409, 'seats_below_hosts', 'More hosts are in use already');
  if (seats > wanted.limits['tenant.hosts.max'])
    throw refused(409, 'seats_above_tier', 'This plan has a lower host limit');
  const same = wanted.code === billing.packageCode;
  const kind = !same ? 'UPGRADE' : seats > billing.seats ? 'ADD_SEATS' : 'RENEWAL';
  const chargedSeats = kind === 'ADD_SEATS' ? seats - billing.seats : seats;
  const cycle = body.cycle === 'ANNUAL' ? 'ANNUAL' : 'MONTHLY';
  const unitPriceCents = cycle === 'ANNUAL' ? wanted.priceCentsAnnual : wanted.priceCents;
  const subtotalCents = unitPriceCents * chargedSeats;
  const unused = Math.max(0, Date.parse(billing.periodEndsAt) - Date.now()) / month;
  const creditCents =
    kind === 'UPGRADE' ? Math.round((planOf(app).priceCents * billing.seats * unused) / 100) * 100 : 0;
  const vatCents = Math.round(Math.max(0, subtotalCents - creditCents) * 0.15);
  const totalCents = Math.max(0, subtotalCents - creditCents) + vatCents;
  const ends = new Date(Date.now() + month * (cycle === 'ANNUAL' ? 12 : 1)).toISOString();
  if (totalCents > 50000000)
    throw refused(409, 'amount_above_gateway_limit', 'Online payments are limited');
  return {
    companyName: billing.profile?.name,
    quote: {
      kind, packageCode: wanted.code, packageName: wanted.name, cycle, seats, chargedSeats,
      unitPriceCents, subtotalCents, creditCents, vatRateBps: 1500, vatCents, totalCents,
      currency: 'BDT', periodStartsAt: new Date().toISOString(),
      periodEndsAt: kind === 'ADD_SEATS' ? billing.periodEndsAt : ends,
    },
  };
}

function checkout(c) {
  const { orders, profile } = c.app.world.billing;
  if (!profile) throw refused(409, 'billing_profile_required', 'Company details are missing');
  const replaced = orders.get(c.body.replacesOrderRef);
  if (replaced?.status === 'PAID')
    throw refused(409, 'payment_already_made', 'That payment has gone through');
  if (replaced) replaced.status = 'CANCELLED';
  const orderRef = `ORD-${randomUUID().slice(0, 8).toUpperCase()}`;
  orders.set(orderRef, { orderRef, status: 'PENDING', ...quote(c).quote });
  return { orderRef, gatewayUrl: `${c.app.addresses.web}/pay/${orderRef}` };
}

// What the stand-in payment page does with an order.
export function settleOrder(app, order, status) {
  if (order.status !== 'PENDING') return;
  order.status = status;
  if (status !== 'PAID') return;
  const { billing } = app.world;
  Object.assign(billing, pick(order, ['packageCode', 'seats', 'cycle', 'periodEndsAt']));
  const now = new Date().toISOString();
  billing.invoices.unshift({
    ...order,
    id: app.world.nextId(),
    invoiceNumber: `INV-${1000 + billing.invoices.length + 1}`,
    issuedAt: now,
    dueAt: now,
    paidAt: now,
    lines: [
      {
        description: `${order.packageName}, ${order.chargedSeats} hosts`,
        quantity: order.chargedSeats, unitPriceCents: order.unitPriceCents,
        amountCents: order.subtotalCents,
      },
    ],
  });
}

function subscription({ app }) {
  const { profile, packageCode, seats, cycle, periodEndsAt, pendingSeats, cancelAtPeriodEnd } =
    app.world.billing;
  return {
    companyName: profile?.name,
    packageCode,
    seats,
    cycle,
    scheduled: {
      periodEndsAt, cancelAtPeriodEnd,
      ...(pendingSeats && { pendingSeats, pendingSeatsEffectiveAt: periodEndsAt }),
    },
  };
}

const schedule = change => c => {
  change(c.app.world.billing, c);
  return { success: true, ...subscription(c) };
};

function saveProfile({ app, body }) {
  if (!body.name || !/@/.test(body.email))
    throw refused(400, 'invalid_billing_profile', 'Check the company details');
  app.world.billing.profile = pick(body, [
    'name', 'email', 'phone', 'addressLine', 'city', 'postcode', 'country',
  ]);
  return { profile: app.world.billing.profile };
}

export default [
  ['GET', '/plans', 'user', () => ({ plans })],
  ['GET', '/plans/me', 'user', mine],
  [
    'GET', '/entitlements', 'user',
    ({ app }) => ({ entitlements: pick(planOf(app), ['code', 'limits', 'features']) }),
  ],
  [
    'GET',
    '/public/config',
    'open',
    ({ app }) => ({
      serverTime: Date.now(), appUpdate: app.world.appUpdates,
      dialInNumbers: ['+44 20 7946 0018', '+1 202 555 0143'], googleAuthEnabled: true,
    }),
  ],
  ['POST', '/admin/billing/quote', 'admin', quote],
  ['POST', '/admin/billing/checkout', 'admin', checkout],
  [
    'GET',
    '/admin/billing/orders/{order}',
    'admin',
    ({ app, params }) => {
      const order = app.world.billing.orders.get(params.order);
      if (!order) throw refused(404, 'order_not_found', 'This order does not exist');
      return { order };
    },
  ],
  ['GET', '/admin/billing/profile', 'admin', ({ app }) => ({ profile: app.world.billing.profile })],
  ['PUT', '/admin/billing/profile', 'admin', saveProfile],
  [
    'GET',
    '/admin/billing/invoices',
    'admin',
    ({ app, query }) => {
      const { invoices } = app.world.billing;
      const page = Number(query.page) || 0;
      const size = Number(query.size) || 10;
      return {
        invoices: invoices.slice(page * size, (page + 1) * size), page, total: invoices.length,
      };
    },
  ],
  ['GET', '/admin/billing/subscription', 'admin', subscription],
  [
    'POST',
    '/admin/billing/subscription/unsubscribe',
    'admin',
    schedule(billing => {
      billing.cancelAtPeriodEnd = true;
    }),
  ],
  [
    'POST',
    '/admin/billing/subscription/resume',
    'admin',
    schedule(billing => {
      if (!billing.cancelAtPeriodEnd)
        throw refused(409, 'nothing_scheduled', 'That change is no longer scheduled');
      billing.cancelAtPeriodEnd = false;
    }),
  ],
  [
    'POST',
    '/admin/billing/subscription/seats/schedule',
    'admin',
    schedule((billing, { app, body }) => {
      if (!(body.seats < billing.seats))
        throw refused(409, 'seats_not_fewer', 'Choose fewer hosts');
      if (body.seats < hostsInUse(app))
        throw refused(409, 'seats_below_hosts', 'More hosts are in use already');
      billing.pendingSeats = body.seats;
    }),
  ],
  [
    'DELETE',
    '/admin/billing/subscription/seats/schedule',
    'admin',
    schedule(billing => {
      if (!billing.pendingSeats)
        throw refused(409, 'nothing_scheduled', 'That change is no longer scheduled');
      billing.pendingSeats = undefined;
    }),
  ],
];
