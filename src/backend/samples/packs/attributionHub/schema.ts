/**
 * Holds the SQL text that creates the marketing tables, indexes and views, with two fragments
 * shared by the views and the saved queries. The fragments work as a pair: this one reads the
 * alias dp that DELIVERY_SQL defines. Revenue of 850 on spend of 200 gives 4.25, and zero spend
 * gives 0 instead of a division by zero. Both fragments must stand above SCHEMA, which pastes them
 * in as the module loads.
 */
export const ROAS_SQL =
  'CASE WHEN SUM(dp.Spend) > 0 THEN ROUND(SUM(dp.AttributedRevenue) / SUM(dp.Spend), 2) ELSE 0 END AS ROAS'

/**
 * Both joins go to a primary key, so a delivery row matches one campaign and one channel at most
 * and no sum is counted twice.
 */
export const DELIVERY_SQL = `FROM DailyPerformance dp
INNER JOIN Campaigns ca ON ca.CampaignID = dp.CampaignID
INNER JOIN Channels ch ON ch.ChannelID = ca.ChannelID`

/**
 * Parent tables come before the tables that refer to them, and the views last. Dates are TEXT and
 * must be YYYY-MM-DD, because queries cut out the month with SUBSTR and compare ranges as strings.
 * ChannelName is UNIQUE, so grouping by name equals grouping by channel. Delivery and conversion
 * rows store both AdSetID and CampaignID, and whatever fills them has to keep the two in
 * agreement.
 */
export const SCHEMA = `
CREATE TABLE Channels (
  ChannelID INTEGER PRIMARY KEY,
  ChannelName TEXT NOT NULL UNIQUE,
  ChannelGroup TEXT NOT NULL,
  TargetROAS REAL NOT NULL,
  AvgCPC REAL NOT NULL
);

CREATE TABLE Campaigns (
  CampaignID INTEGER PRIMARY KEY,
  ChannelID INTEGER NOT NULL,
  CampaignName TEXT NOT NULL,
  CampaignType TEXT NOT NULL,
  Region TEXT NOT NULL,
  Budget REAL NOT NULL,
  StartDate TEXT NOT NULL,
  Status TEXT NOT NULL,
  FOREIGN KEY (ChannelID) REFERENCES Channels(ChannelID)
);

CREATE TABLE AdSets (
  AdSetID INTEGER PRIMARY KEY,
  CampaignID INTEGER NOT NULL,
  AdSetName TEXT NOT NULL,
  Device TEXT NOT NULL,
  CreativeFormat TEXT NOT NULL,
  AudienceTier TEXT NOT NULL,
  FOREIGN KEY (CampaignID) REFERENCES Campaigns(CampaignID)
);

CREATE TABLE DailyPerformance (
  PerformanceID INTEGER PRIMARY KEY,
  AdSetID INTEGER NOT NULL,
  CampaignID INTEGER NOT NULL,
  PerfDate TEXT NOT NULL,
  Impressions INTEGER NOT NULL,
  Clicks INTEGER NOT NULL,
  Spend REAL NOT NULL,
  Conversions INTEGER NOT NULL,
  AttributedRevenue REAL NOT NULL,
  FOREIGN KEY (AdSetID) REFERENCES AdSets(AdSetID),
  FOREIGN KEY (CampaignID) REFERENCES Campaigns(CampaignID)
);

CREATE TABLE Conversions (
  ConversionID INTEGER PRIMARY KEY,
  CampaignID INTEGER NOT NULL,
  AdSetID INTEGER NOT NULL,
  ConversionDate TEXT NOT NULL,
  AttributionModel TEXT NOT NULL,
  Device TEXT NOT NULL,
  OrderValue REAL NOT NULL,
  CustomerType TEXT NOT NULL,
  FOREIGN KEY (CampaignID) REFERENCES Campaigns(CampaignID),
  FOREIGN KEY (AdSetID) REFERENCES AdSets(AdSetID)
);

CREATE INDEX idx_Mktg_Campaigns_ChannelID ON Campaigns(ChannelID);
CREATE INDEX idx_Mktg_AdSets_CampaignID ON AdSets(CampaignID);
CREATE INDEX idx_Mktg_Perf_Date ON DailyPerformance(PerfDate);
CREATE INDEX idx_Mktg_Perf_CampaignID ON DailyPerformance(CampaignID);
CREATE INDEX idx_Mktg_Perf_AdSetID ON DailyPerformance(AdSetID);
CREATE INDEX idx_Mktg_Conv_Date ON Conversions(ConversionDate);
CREATE INDEX idx_Mktg_Conv_CampaignID ON Conversions(CampaignID);

CREATE VIEW vw_CampaignRoas AS
SELECT
  ca.CampaignID,
  ca.CampaignName,
  ch.ChannelName AS Channel,
  ca.CampaignType,
  ca.Region,
  ROUND(SUM(dp.Spend), 2) AS Spend,
  SUM(dp.Conversions) AS Conversions,
  ROUND(SUM(dp.AttributedRevenue), 2) AS AttributedRevenue,
  ${ROAS_SQL}
${DELIVERY_SQL}
GROUP BY ca.CampaignID, ca.CampaignName, ch.ChannelName, ca.CampaignType, ca.Region;

CREATE VIEW vw_ChannelPerformance AS
SELECT
  ch.ChannelName AS Channel,
  ch.ChannelGroup,
  ROUND(SUM(dp.Spend), 2) AS Spend,
  SUM(dp.Clicks) AS Clicks,
  SUM(dp.Conversions) AS Conversions,
  ROUND(SUM(dp.AttributedRevenue), 2) AS AttributedRevenue,
  ${ROAS_SQL}
${DELIVERY_SQL}
GROUP BY ch.ChannelName, ch.ChannelGroup;`
