import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { GRIDNOVA_SLUG } from '@/backend/samples/packs/slugs'
import { MONTHLY_RENEWABLE_SQL, RENEWABLE_SHARE_SQL } from './schema'

const id = itemIdsOf(GRIDNOVA_SLUG).query

export const GRIDNOVA_QUERIES = {
  genDecomp: makeSavedQuery({
    id: id('gen-decomp'),
    name: 'Generation MWh Root-Cause Dataset',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 'dg', name: 'DailyGeneration', alias: 'dg' },
        { id: 'pp', name: 'PowerPlants', alias: 'pp' },
        { id: 'gz', name: 'GridZones', alias: 'gz' },
      ],
      joins: [
        { source: 'dg.PlantID', target: 'pp.PlantID' },
        { source: 'pp.GridZoneID', target: 'gz.GridZoneID' },
      ],
      columns: [
        'dg.GenID',
        'dg.GenDate',
        'dg.Quarter',
        'pp.EnergySource',
        'gz.GridZoneName',
        'pp.PlantName',
        'dg.DispatchStatus',
        'pp.IsRenewable',
        'dg.OutputMWh',
        'dg.GenerationRevenue',
      ],
    }),
  }),
  sourceQuarter: makeSavedQuery({
    id: id('source-quarter'),
    name: 'Generation Mix by Source & Quarter',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 'dg', name: 'DailyGeneration', alias: 'dg' },
        { id: 'pp', name: 'PowerPlants', alias: 'pp' },
      ],
      joins: [{ source: 'dg.PlantID', target: 'pp.PlantID' }],
      columns: [
        { field: 'dg.Quarter', aggregate: 'GROUP_BY', sort: 'ASC', sortOrder: 1 },
        { field: 'pp.EnergySource', aggregate: 'GROUP_BY' },
        { field: 'dg.OutputMWh', aggregate: 'SUM', alias: 'TotalMWh' },
        { field: 'dg.CapacityFactorPct', aggregate: 'AVG', alias: 'AvgCapacityFactorPct' },
      ],
    }),
  }),
  plantMap: makeSavedQuery({
    id: id('plant-map'),
    name: 'Power Plant Fleet Locations & Output',
    sql: `
SELECT
  pp.PlantName,
  pp.EnergySource,
  gz.GridZoneName,
  pp.City,
  pp.State,
  pp.Latitude,
  pp.Longitude,
  pp.NameplateMW,
  pp.PlantStatus,
  ROUND(SUM(dg.OutputMWh), 1) AS TotalMWh
FROM PowerPlants pp
INNER JOIN GridZones gz ON gz.GridZoneID = pp.GridZoneID
INNER JOIN DailyGeneration dg ON dg.PlantID = pp.PlantID
GROUP BY pp.PlantID, pp.PlantName, pp.EnergySource, gz.GridZoneName, pp.City, pp.State,
  pp.Latitude, pp.Longitude, pp.NameplateMW, pp.PlantStatus
ORDER BY TotalMWh DESC;`,
  }),
  monthlyRenewable: makeSavedQuery({
    id: id('monthly-renewable'),
    name: 'Monthly Renewable Generation Trend',
    sql: MONTHLY_RENEWABLE_SQL,
  }),
  gridScorecard: makeSavedQuery({
    id: id('grid-scorecard'),
    name: 'Grid Operations & Reliability Monthly KPIs',
    sql: `
SELECT
  dg.Month || '-01' AS MonthDate,
  ROUND(SUM(dg.OutputMWh), 1) AS TotalMWh,
  ${RENEWABLE_SHARE_SQL},
  ROUND(AVG(dg.CapacityFactorPct), 1) AS AvgCapacityFactorPct,
  ROUND(SUM(dg.GenerationRevenue), 2) AS TotalRevenue,
  COALESCE((
    SELECT COUNT(o.OutageID) FROM OutageEvents o WHERE SUBSTR(o.OutageDate, 1, 7) = dg.Month
  ), 0) AS OutageIncidents,
  COALESCE((
    SELECT ROUND(AVG(o.DurationMinutes), 1) FROM OutageEvents o WHERE SUBSTR(o.OutageDate, 1, 7) = dg.Month
  ), 0) AS AvgOutageMinutes
FROM DailyGeneration dg
INNER JOIN PowerPlants pp ON pp.PlantID = dg.PlantID
GROUP BY dg.Month
ORDER BY MonthDate ASC;`,
  }),
}
