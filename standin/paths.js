// Every route of the REST interface, and as texts such as "GET /meetings/{id}" for comparing with other tables.
import account from './routes/account.js';
import admin from './routes/admin.js';
import chat from './routes/chat.js';
import meetings from './routes/meetings.js';
import plans from './routes/plans.js';
import reports from './routes/reports.js';
import rings from './routes/rings.js';
import room from './routes/room.js';

export const routes = [
  ...account, ...meetings, ...room, ...chat, ...rings, ...reports, ...plans, ...admin,
];
export const paths = routes.map(([method, path]) => `${method} ${path}`);
