import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { MFG_SLUG } from '@/backend/samples/packs/slugs'

const id = itemIdsOf(MFG_SLUG).query

export const FORGEWORKS_QUERIES = {
  plantShift: makeSavedQuery({
    id: id('plant-shift'),
    name: 'Plant × Shift Output & Scrap',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-runs', name: 'ProductionRuns', alias: 'r' },
        { id: 't-lines', name: 'ProductionLines', alias: 'l' },
        { id: 't-plants', name: 'Plants', alias: 'p' },
      ],
      joins: [
        { source: 'r.LineID', target: 'l.LineID' },
        { source: 'l.PlantID', target: 'p.PlantID' },
      ],
      columns: [
        { field: 'p.PlantName', aggregate: 'GROUP_BY' },
        { field: 'p.Region', aggregate: 'GROUP_BY' },
        { field: 'r.Shift', aggregate: 'GROUP_BY' },
        { field: 'r.UnitsProduced', aggregate: 'SUM', alias: 'UnitsProduced' },
        { field: 'r.DowntimeMinutes', aggregate: 'SUM', alias: 'DowntimeMinutes' },
        { field: 'r.ScrapCost', aggregate: 'SUM', alias: 'ScrapCost', sort: 'DESC', sortOrder: 0 },
        { field: 'r.OeePct', aggregate: 'AVG', alias: 'AvgOeePct' },
      ],
    }),
  }),
  scrapDecomp: makeSavedQuery({
    id: id('scrap-decomp'),
    name: 'Scrap & Defect Root-Cause Dataset',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-insp', name: 'QualityInspections', alias: 'q' },
        { id: 't-runs', name: 'ProductionRuns', alias: 'r' },
        { id: 't-lines', name: 'ProductionLines', alias: 'l' },
        { id: 't-plants', name: 'Plants', alias: 'p' },
        { id: 't-sup', name: 'Suppliers', alias: 's' },
      ],
      joins: [
        { source: 'q.RunID', target: 'r.RunID' },
        { source: 'r.LineID', target: 'l.LineID' },
        { source: 'l.PlantID', target: 'p.PlantID' },
        { source: 'r.SupplierID', target: 's.SupplierID' },
      ],
      columns: [
        'p.PlantName',
        'p.Region',
        'l.LineName',
        'l.ProductFamily',
        'r.Shift',
        'q.DefectCategory',
        'q.Severity',
        's.SupplierName',
        'q.DefectsFound',
        'q.ScrapCost',
        'r.DowntimeMinutes',
      ],
    }),
  }),
  monthlyOee: makeSavedQuery({
    id: id('monthly-oee'),
    name: 'Monthly OEE % & Downtime Trend',
    sql: `
SELECT
  SUBSTR(r.RunDate, 1, 7) AS Month,
  p.Region,
  COUNT(r.RunID) AS ProductionRuns,
  SUM(r.UnitsProduced) AS UnitsProduced,
  ROUND(AVG(r.OeePct), 1) AS AvgOeePct,
  SUM(r.DowntimeMinutes) AS DowntimeMinutes,
  ROUND(SUM(r.ScrapCost), 2) AS ScrapCost
FROM ProductionRuns r
INNER JOIN ProductionLines l ON l.LineID = r.LineID
INNER JOIN Plants p ON p.PlantID = l.PlantID
GROUP BY SUBSTR(r.RunDate, 1, 7), p.Region
ORDER BY Month ASC, p.Region ASC;`,
  }),
  globalPlants: makeSavedQuery({
    id: id('global-plants'),
    name: 'Global Plant Output & Defect Map',
    sql: `
SELECT
  p.PlantName,
  p.City,
  p.Country,
  p.Region,
  p.Latitude,
  p.Longitude,
  SUM(r.UnitsProduced) AS UnitsProduced,
  ROUND(AVG(r.OeePct), 1) AS AvgOeePct,
  ROUND(SUM(r.ScrapCost), 2) AS ScrapCost,
  COALESCE((
    SELECT SUM(q.DefectsFound)
    FROM QualityInspections q
    INNER JOIN ProductionRuns r2 ON r2.RunID = q.RunID
    INNER JOIN ProductionLines l2 ON l2.LineID = r2.LineID
    WHERE l2.PlantID = p.PlantID
  ), 0) AS TotalDefects
FROM Plants p
INNER JOIN ProductionLines l ON l.PlantID = p.PlantID
INNER JOIN ProductionRuns r ON r.LineID = l.LineID
GROUP BY p.PlantID, p.PlantName, p.City, p.Country, p.Region, p.Latitude, p.Longitude
ORDER BY UnitsProduced DESC;`,
  }),
}
